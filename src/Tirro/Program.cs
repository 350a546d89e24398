using System.Data.Common;
using Backend;
using Tirro;
using Tirro.Rewards;
using Tirro.Shell;
using Tirro.Splash;

// Tirro [LINK]                      starts the application; a link opens its page
//   --data FOLDER                   keeps everything below this folder, as a device of its own
//   --cloud FILE                    keeps the cloud there, where other devices on this computer find it too; never on a
//                                   network drive, where copies of the program would damage it
//   --cloud https://ADDRESS         uses the cloud of this server, from now on: src/CloudServer
//   --tablet                        opens as on a tablet: wide, with more beside one another
//   --server HOST=ADDRESS           a real server answers for one of the cloud's hosts; may be given often
//   --times                         tells when each step of the start was done, and ends with the first page
//   --rehearse FOLDER               opens pages without a window, and notes there what has to be compiled for them
if (args is ["--rehearse", var notes])
{
    Rehearsal.Run(notes);
    return;
}

Tidying.PutOff();
AppDomain.CurrentDomain.UnhandledException += static (_, failure) =>
{
    if (failure.ExceptionObject is Exception error and (IOException or UnauthorizedAccessException or DbException))
        DesktopHost.TellWithoutWindow(
            "Tirro can't start",
            $"It needs a folder for your progress.\nIs the disk full, or the folder locked?\n\n{error.Message}");
    else if (failure.ExceptionObject is CloudException refused)
        DesktopHost.TellWithoutWindow("Tirro can't start", refused.Message);
};

// A link comes from anybody. What somebody has written behind it is no option.
var words = args.Take(args is [var first, ..] && first.StartsWith(CloudLinks.Scheme) ? 1 : args.Length).ToList();
var ownFolder = Take("--data");
var folders = ownFolder is null ? Folders.OfUser("Tirro") : Folders.Below(Path.GetFullPath(ownFolder));
var place = CloudOptions.PlaceFor(folders.Data, Take("--cloud"));
Dictionary<string, Uri> servers = [];
while (Take("--server")?.Split('=', 2) is [var name, var address])
    servers[name] = new Uri(address);
var isTimed = words.Remove("--times");
var isTablet = words.Remove("--tablet");
var link = words.FirstOrDefault() ?? "";
if (isTimed)
    StartTimes.Note("program");

// Nobody reads from where a warning came, and finding it out takes longer than writing it.
LogOutput.SetStackTraces(LogLevel.Warning, on: false);
LogOutput.Written += static line =>
{
    if (line.Level >= LogLevel.Warning)
        Console.Error.Write($"{line.Level}: {line.Text}\n{(line.Level > LogLevel.Warning ? line.Stack : "")}");
};

// The window takes longest, so the rest begins beside it.
var claiming = Task.Run(() => RunningCopy.Claim(folders.Data, link));
var painting = Task.Run(() => SplashScene.Build(folders.DeviceId));
// Another copy that runs on this folder has its cloud open.
var opening = claiming.ContinueWith(claimed => claimed.Result is null ? null : new Cloud(new(place, folders.Data)
{
    ContentFolder = folders.Content, Servers = servers, PrintCertificate = DiplomaA4.Print,
}));
var host = new DesktopHost(new ProgramFacts("Tirro", "example.tirro")
{
    Folders = folders, LaunchLink = link, IsTablet = isTablet,
});
using var claim = claiming.GetAwaiter().GetResult();
if (claim is null)
{
    host.Dispose();
    return;
}

claim.Follow(host.OpenLink);
if (isTimed)
    StartTimes.Note("window");
var splash = painting.GetAwaiter().GetResult();
host.Surround = Looks.Colour("surface-sunken");
Startup.ShowSplash(host.Stage, splash);
host.Draw();
if (isTimed)
    StartTimes.Note("splash");
// It closes last, for the pages write as they end.
using var cloud = opening.GetAwaiter().GetResult()!;
cloud.RaiseEventsIn(SynchronizationContext.Current);
using (host)
{
    Startup.Begin(host.Stage, cloud, splash);
    if (isTimed)
        host.Stage.Scenes.Lasting.Add(new SceneObject("Times") { new StartTimes() });
    // The start comes first.
    if (ownFolder is null)
        Task.Delay(TimeSpan.FromSeconds(5))
            .ContinueWith(static _ => LinkScheme.Claim(CloudLinks.Scheme.Split(':')[0], "Tirro")).LogErrors();
    host.Run();
}

string? Take(string option)
{
    var at = words.IndexOf(option);
    if (at < 0 || at + 1 >= words.Count)
        return null;
    var value = words[at + 1];
    words.RemoveRange(at, 2);
    return value;
}
