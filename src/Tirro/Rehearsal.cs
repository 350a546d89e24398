using Backend;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro;

/// <summary>Runs the application without a window as part of the build, opens its pages, and records which methods the
/// runtime compiles. The build compiles these in advance; the rest is compiled in the background of a learner's first
/// start.</summary>
internal static class Rehearsal
{
    private const string SongPage = "karaoke/101/player/";

    /// <summary>The number of frames in which a page opens and is drawn.</summary>
    private const int FramesPerPage = 90;

    /// <summary>The number of frames for which the song plays.</summary>
    private const int SongFrames = 600;

    /// <summary>The buttons that are pressed one after another in the onboarding.</summary>
    private static readonly string[] OnboardingButtons =
        ["Let's begin", "Standard", "New", "Songs", "Continue", "Pop", "Continue", "Start playing"];

    /// <summary>The pages that learners open first.</summary>
    public static IReadOnlyList<string> Pages { get; } =
    [
        "home/", "play/", SongPage, "tune/", "learn/", "learn/module_1_1.json", "practice/", "practice/chord/",
        "eartraining/", "profile/", "settings/", "menu/",
    ];

    /// <param name="file">The file for the record: a profile for the build's compiler (".mibc"), or a list for
    /// the runtime.</param>
    public static void Run(string file)
    {
        file = Path.GetFullPath(file);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        using var profile = file.EndsWith(".mibc", StringComparison.Ordinal) ? new CompiledMethodRecorder() : null;
        // The methods that a start needs are recorded in a separate file.
        if (profile is null)
            JitWarmup.BeginRecording(Path.Combine(Path.GetDirectoryName(file)!, JitWarmup.StartProfile));
        var dataFolder = Directory.CreateTempSubdirectory("rehearsal-").FullName;
        RunApplication(dataFolder, CompleteOnboarding);
        RunApplication(dataFolder, host =>
        {
            WaitForFirstPage(host);
            if (profile is null)
                JitWarmup.BeginRecording(file);
            OpenPages(host);
        });
        FileRetry.DeleteFolder(dataFolder);
        JitWarmup.EndRecording();
        profile?.Save(file);
    }

    private static void RunApplication(string dataFolder, Action<HeadlessHost> action)
    {
        using HeadlessHost host = new(program: new("Rehearsal") { Folders = Folders.CreateBelow(dataFolder) })
        {
            // Gives other threads time in each frame.
            HasPendingWork = static () => true,
        };
        using var cloud = OpenCloud(LocalCloudOptions(host));
        Startup.Begin(host.Stage, cloud);
        host.Stage.MicrophoneConsent.IsGiven = true;
        action(host);
        // Dispose the stage before the cloud, since pages still write when they are destroyed.
        host.Stage.Dispose();
    }

    private static void CompleteOnboarding(HeadlessHost host)
    {
        foreach (var button in OnboardingButtons)
        {
            host.WaitFor(button);
            // The button can be clicked once the popup has appeared.
            host.Step(40);
            host.Click(button);
        }

        WaitForFirstPage(host);
    }

    private static void OpenPages(HeadlessHost host)
    {
        Progression.Complete(SongPage);
        host.Step(FramesPerPage);
        foreach (var page in Pages)
        {
            _ = RouterSingleton.PushUrl(page);
            host.Step(FramesPerPage);
        }

        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(static data => data with { TutorialShown = true });
        _ = RouterSingleton.PushUrl(SongPage);
        host.WaitFor("Bar 0");
        host.Click("Play");
        host.Step(SongFrames);
    }

    /// <summary>Opens a local cloud whose configuration turns the onboarding off.</summary>
    public static Cloud OpenCloudWithoutOnboarding(HeadlessHost host) =>
        OpenCloudWithoutOnboarding(host, LocalCloudOptions(host));

    /// <summary>Opens a cloud, and turns the onboarding off in its configuration. For a server, the options need the
    /// operator's key.</summary>
    public static Cloud OpenCloudWithoutOnboarding(HeadlessHost host, CloudOptions options)
    {
        var cloud = OpenCloud(options);
        var published = cloud.Configuration.PublishAsync("t3_template_onboarding_rc", "");
        host.WaitUntil(() => published.IsCompleted);
        return cloud;
    }

    private static CloudOptions LocalCloudOptions(HeadlessHost host) =>
        new(Path.Combine(host.Folders.Data, "cloud.db"), host.Folders.Data) { ContentFolder = host.Folders.Content };

    private static Cloud OpenCloud(CloudOptions options)
    {
        var cloud = Task.Run(() => Startup.OpenCloud(options)).GetAwaiter().GetResult();
        cloud.SetEventContext(SynchronizationContext.Current);
        return cloud;
    }

    /// <summary>Starts the whole application, and waits for its first page.</summary>
    public static void StartApplication(HeadlessHost host, Cloud cloud)
    {
        Startup.Begin(host.Stage, cloud);
        host.Stage.MicrophoneConsent.IsGiven = true;
        WaitForFirstPage(host);
    }

    private static void WaitForFirstPage(HeadlessHost host) =>
        // Copying the progress of several years to a server takes a while.
        host.StepUntil(static () => TirroLogic.Instance is { AppReadyPromise.IsResolved: true }, frames: 50_000);
}
