using Gallery;

// Gallery --png NAME FILE [--size 412x892] [--density 2]
var names = args.ToList();
if (names.IndexOf("--png") is var at and >= 0)
{
    var size = Option("--size", "412x892").Split('x').Select(int.Parse).ToArray();
    var density = float.Parse(Option("--density", "1"));
    using HeadlessHost host = new((int)(size[0] * density), (int)(size[1] * density), density);
    LogOutput.Written += line => Console.Error.Write($"{line.Level}: {line.Text}{(line.Level > LogLevel.Warning ? line.Stack : "")}\n");
    host.Stage.Scenes.Load("Gallery", GalleryScenes.All.Single(s => s.Name == args[at + 1]).Build());
    host.Step(3);
    File.WriteAllBytes(args[at + 2], host.Png());
}

string Option(string name, string otherwise) => names.IndexOf(name) is var i and >= 0 ? args[i + 1] : otherwise;
