using Gallery;

// Gallery [NAME]                                       a window with the list, or with one scene
// Gallery --png NAME FILE [--size 412x892] [--density 2] [--frames 3]   a picture of a scene
LogOutput.Written += line =>
{
    Console.Error.Write($"{line.Level}: {line.Text}");
    if (line.Level > LogLevel.Warning)
        Console.Error.WriteLine(line.Stack);
};
var words = args.ToList();
if (words.IndexOf("--png") is var at and >= 0)
{
    var size = Option("--size", "412x892").Split('x').Select(int.Parse).ToArray();
    var density = float.Parse(Option("--density", "1"));
    using HeadlessHost headless = new((int)(size[0] * density), (int)(size[1] * density), density);
    headless.Stage.Scenes.Load("Gallery", GalleryScenes.Find(args[at + 1]).Build());
    headless.Step(int.Parse(Option("--frames", "3")));
    File.WriteAllBytes(args[at + 2], headless.Png());
    return;
}

using DesktopHost host = new(new ProgramFacts("Gallery"));
new Browser(host.Stage).Show(args.Length > 0 ? GalleryScenes.Find(args[0]) : null);
host.Run();

string Option(string name, string otherwise) => words.IndexOf(name) is var i and >= 0 ? args[i + 1] : otherwise;
