using Gallery;

// Gallery [NAME]                                       a window with the list, or with one scene
// Gallery --png NAME FILE [--size 412x892] [--density 2] [--frames 3]   a picture of a scene
// Gallery --pages FOLDER 412x892,1366x768 [PAGE …]     pictures of the application's pages, opened at the first size
//                                                      and then resized. A page is a name in PageCapture, or an address
// As in the application itself.
Tirro.EnglishFormats.Use();
LogOutput.LineWritten += line =>
{
    (line.Level < LogLevel.Warning ? Console.Out : Console.Error).Write($"{line.Level}: {line.Text}");
    if (line.Level > LogLevel.Warning)
        Console.Error.WriteLine(line.StackTrace);
};
var words = args.ToList();
if (words.IndexOf("--png") is var at and >= 0)
{
    var (width, height) = SizeOf(Option("--size", "412x892"));
    var density = float.Parse(Option("--density", "1"));
    using HeadlessHost headless = new((int)(width * density), (int)(height * density), density);
    headless.Stage.Scenes.Load("Gallery", GalleryScenes.Find(args[at + 1]).Build());
    headless.Step(int.Parse(Option("--frames", "3")));
    File.WriteAllBytes(args[at + 2], headless.ToPng());
    return;
}

if (args is ["--pages", var folder, var sizes, .. var pages])
{
    PageCapture.Save(folder, [.. sizes.Split(',').Select(SizeOf)], pages);
    return;
}

using DesktopHost host = new(new ProgramInfo("Gallery", "example.gallery"));
new SceneBrowser(host.Stage).Show(args.Length > 0 ? GalleryScenes.Find(args[0]) : null);
host.Run();

string Option(string name, string otherwise) => words.IndexOf(name) is var i and >= 0 ? args[i + 1] : otherwise;

static (int Width, int Height) SizeOf(string text) =>
    text.Split('x') is [var width, var height]
        ? (int.Parse(width), int.Parse(height))
        : throw new ArgumentException($"\"{text}\" is no size.");
