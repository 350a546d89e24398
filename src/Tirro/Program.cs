using System.Diagnostics;
using Backend;
using Tirro;
using Tirro.Learning;
using Tirro.Rewards;
using Tirro.Shell;
using Tirro.Splash;

SystemLibraries.AllowMissingIcu();
if (args is ["--rehearse", var notes])
{
    Rehearsal.Run(notes);
    return 0;
}

if (args is ["--remind", var hour] && int.TryParse(hour, out var chosen))
{
    ReminderNotice.ShowAt(chosen);
    return 0;
}

StartOptions options;
try
{
    options = StartOptions.Read(args);
}
catch (FormatException mistake)
{
    Console.Error.WriteLine($"{mistake.Message}\n\n{StartOptions.Help}");
    return 2;
}

if (options.WantsHelp)
{
    Console.WriteLine(StartOptions.Help);
    return 0;
}

GarbageCollection.Postpone();
// Nobody reads from where a warning came, and finding it out takes longer than writing it.
LogOutput.SetStackTraces(LogLevel.Warning, on: false);
LogOutput.LineWritten += static line =>
{
    if (line.Level >= LogLevel.Warning)
        Console.Error.Write($"{line.Level}: {line.Text}\n{(line.Level > LogLevel.Warning ? line.StackTrace : "")}");
};
try
{
    Run();
    return 0;
}
catch (Exception error)
{
    FailedStart.Show(error);
    return 1;
}

void Run()
{
    if (options.IsTimed)
        StartTimes.Note("program");
    SystemLibraries.RequireOpenSsl();
    var folders = options.Data is null ? Folders.ForUser("Tirro") : Folders.CreateBelow(Path.GetFullPath(options.Data));
    var place = options.IsOffline
        ? CloudOptions.LocalFile(folders.Data) : CloudOptions.LocationFor(folders.Data, options.Cloud);
    Task.Run(() => JitWarmup.CompileStart(folders.Cache)).LogErrors();
    var painting = Task.Run(() => SplashScene.Build(folders.DeviceId));
    // Another copy that runs on this folder has its cloud open. It would be disturbed by a window, too, that comes and
    // goes.
    using var claim = SingleInstance.Claim(folders.Data, options.Link);
    if (claim is null)
        return;
    CloudOptions cloudOptions = new(place, folders.Data)
    {
        ContentFolder = folders.Content, Servers = options.Servers, PrintCertificate = DiplomaA4.Print,
    };
    HomeComputers home = new(cloudOptions);
    // The window takes longest, so the rest begins beside it.
    var settling = Task.Run(() =>
    {
        SingleInstance.MakeWritable(folders.Data);
        return home.Settle(painting.Wait);
    });
    var opening = Task.Run(async () => await settling ? Startup.OpenCloud(cloudOptions) : null);
    DesktopHost host = new(new ProgramFacts("Tirro", "example.tirro")
    {
        Folders = folders, LaunchLink = options.Link, IsTablet = options.IsTablet,
        File = options.Data is null ? ProgramFacts.OwnFile : null, Purpose = "Learn to play the ukulele",
        Categories = "Education;Music;",
    });
    claim.ReceiveLinks(host.OpenLink);
    if (options.IsTimed)
        StartTimes.Note("window");
    var splash = painting.GetAwaiter().GetResult();
    host.LetterboxColour = Theme.Colour("surface-sunken");
    Startup.ShowSplash(host.Stage, splash);
    host.Draw();
    if (options.IsTimed)
        StartTimes.Note("splash");
    if (!settling.GetAwaiter().GetResult() && !AskWhoseItIs())
    {
        host.Dispose();
        return;
    }

    Startup.Prepare(host.Stage);
    // It closes last, for the pages write as they end.
    using var cloud = opening.GetAwaiter().GetResult() ?? Startup.OpenCloud(cloudOptions);
    if (options.IsTimed)
        StartTimes.Note("cloud");
    cloud.RaiseEventsIn(SynchronizationContext.Current);
    using (host)
    {
        var goesOnAlone = false;
        Startup.Begin(host.Stage, cloud, splash, () =>
        {
            goesOnAlone = true;
            host.Stage.Quit();
        });
        if (options.IsTimed)
            host.Stage.Scenes.Persistent.Add(new SceneObject("Times") { new StartTimes() });
        // The start comes first.
        Task.Delay(TimeSpan.FromSeconds(5))
            .ContinueWith(_ => DesktopEntry.RegisterScheme(host.Program, CloudLinks.Scheme.Split(':')[0])).LogErrors();
        host.Run();
        // It waits until this copy has ended.
        if (goesOnAlone)
            StartAgain(options.OfflineArguments);
    }

    // False if they end the program instead: then the next start asks.
    bool AskWhoseItIs()
    {
        var user = Backend.Accounts.ReadUser(cloudOptions);
        var answer = SameLearnerQuestion.Ask(splash, user?.DisplayName ?? user?.Email);
        if (!host.RunUntil(answer))
            return false;
        if (answer.Result)
            home.AddThisComputer();
        else
            home.BackUpAndReset();
        return true;
    }
}

static void StartAgain(IEnumerable<string> words)
{
    // Whoever has started it by another program has named the file to that.
    IEnumerable<string> all =
        ProgramFacts.OwnFile is null ? words.Prepend(Environment.GetCommandLineArgs()[0]) : words;
    using var next = Process.Start(Environment.ProcessPath!, all);
}
