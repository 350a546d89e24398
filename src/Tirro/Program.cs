using System.Diagnostics;
using Backend;
using Tirro;
using Tirro.Levels;
using Tirro.Shell;
using Tirro.Splash;
using Tirro.Streak;

SystemLibraries.AllowMissingIcu();
EnglishFormats.Use();
if (args is ["--rehearse", var profileFile])
{
    Rehearsal.Run(profileFile);
    return 0;
}

if (args is ["--remind", var hour, var days] && int.TryParse(hour, out var reminderHour))
{
    ReminderScheduler.ShowAt(reminderHour, days);
    return 0;
}

CommandLineOptions options;
try
{
    options = CommandLineOptions.Parse(args);
}
catch (FormatException error)
{
    Console.Error.WriteLine($"{error.Message}\n\n{CommandLineOptions.HelpText}");
    return 2;
}

if (options.WantsHelp)
{
    Console.WriteLine(CommandLineOptions.HelpText);
    return 0;
}

GarbageCollection.Postpone();
// Stack traces of warnings aren't printed, and creating them takes longer than writing the line.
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
    StartupErrorReporter.Show(error);
    return 1;
}

void Run()
{
    if (options.PrintsTimes)
        StartupTimer.Record("program");
    SystemLibraries.RequireOpenSsl();
    var folders = options.DataFolder is null
        ? Folders.ForUser("Tirro") : Folders.CreateBelow(Path.GetFullPath(options.DataFolder));
    var cloudLocation = options.IsOffline
        ? CloudOptions.GetLocalPath(folders.Data) : CloudOptions.ChooseLocation(folders.Data, options.CloudLocation);
    Task.Run(() => JitWarmup.CompileStart(folders.Cache)).LogErrors();
    var splashTask = Task.Run(() => SplashScene.Build(folders.DeviceId));
    // Claim the folder before a window opens. If another instance runs on it, that one shows its window instead.
    using var instance = SingleInstance.Claim(folders.Data, options.Link);
    if (instance is null)
        return;
    CloudOptions cloudOptions = new(cloudLocation, folders.Data)
    {
        ContentFolder = folders.Content, ServersByHost = options.Servers, PrintCertificate = DiplomaA4.ToPdf,
    };
    ComputerRegistry computerRegistry = new(cloudOptions);
    // Opening the window takes longest, so everything else starts on other threads meanwhile.
    var folderCheck = Task.Run(() =>
    {
        SingleInstance.MakeWritable(folders.Data);
        return computerRegistry.PrepareFolder(splashTask.Wait);
    });
    var cloudTask = Task.Run(async () => await folderCheck ? Startup.OpenCloud(cloudOptions) : null);
    DesktopHost host = new(new ProgramInfo("Tirro", "example.tirro")
    {
        Folders = folders, LaunchLink = options.Link, UsesTabletLayout = options.IsTablet,
        RegisteredFile = options.DataFolder is null ? ProgramInfo.RunningFile : null,
        Purpose = "Learn to play the ukulele",
        Categories = "Education;Music;",
    });
    instance.ReceiveLinks(host.OpenLink);
    if (options.PrintsTimes)
        StartupTimer.Record("window");
    var splash = splashTask.GetAwaiter().GetResult();
    host.LetterboxColour = Theme.Colour("surface-sunken");
    Startup.ShowSplash(host.Stage, splash);
    host.Draw();
    if (options.PrintsTimes)
        StartupTimer.Record("splash");
    if (!folderCheck.GetAwaiter().GetResult() && !AskIfSameLearner())
    {
        host.Dispose();
        return;
    }

    Startup.PrepareStage(host.Stage);
    // Dispose the cloud last, since pages still write when they are destroyed.
    using var cloud = cloudTask.GetAwaiter().GetResult() ?? Startup.OpenCloud(cloudOptions);
    if (options.PrintsTimes)
        StartupTimer.Record("cloud");
    cloud.SetEventContext(SynchronizationContext.Current);
    using (host)
    {
        var isOfflineRestart = false;
        Startup.Begin(host.Stage, cloud, splash, () =>
        {
            isOfflineRestart = true;
            host.Stage.Quit();
        });
        if (options.PrintsTimes)
            host.Stage.Scenes.Persistent.Add(new SceneObject("Times") { new StartupTimer() });
        // Not urgent, so it waits until the start is over.
        Task.Delay(TimeSpan.FromSeconds(5))
            .ContinueWith(_ => DesktopEntry.RegisterScheme(host.Program, CloudLinks.Scheme.Split(':')[0])).LogErrors();
        host.Run();
        // The new process waits until this one has ended.
        if (isOfflineRestart)
            Restart(options.OfflineArguments);
    }

    // Returns false if the user closes the program without an answer. The next start asks again.
    bool AskIfSameLearner()
    {
        var user = Backend.Accounts.ReadUser(cloudOptions);
        var answer = SameLearnerQuestion.Ask(splash, user?.DisplayName ?? user?.Email);
        if (!host.RunUntil(answer))
            return false;
        if (answer.Result)
            computerRegistry.AddThisComputer();
        else
            computerRegistry.BackUpAndReset();
        return true;
    }
}

static void Restart(IEnumerable<string> arguments)
{
    // If the program runs by way of another one, such as "dotnet", that one needs the path of the program's file first.
    IEnumerable<string> allArguments =
        ProgramInfo.RunningFile is null ? arguments.Prepend(Environment.GetCommandLineArgs()[0]) : arguments;
    using var next = Process.Start(Environment.ProcessPath!, allArguments);
}
