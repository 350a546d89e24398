using Backend;
using Tirro.Learning;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro;

/// <summary>Starts the application without a window and opens its pages, before anybody uses it, and notes what the
/// runtime had to compile: for the compiler that works ahead, and, of what it can't do, for the first visit of a
/// learner.</summary>
internal static class Rehearsal
{
    private const string Song = "karaoke/101/player/";

    private static readonly string[] Answers =
        ["Let's begin", "Standard", "New", "Songs", "Continue", "Pop", "Continue", "Start playing"];

    /// <summary>What learners open first.</summary>
    public static IReadOnlyList<string> Pages { get; } =
    [
        "home/", "play/", Song, "tune/", "learn/", "learn/module_1_1.json", "practice/", "practice/chord/",
        "eartraining/", "profile/", "settings/", "menu/",
    ];

    /// <param name="file">Where the notes go: a profile for the compiler that works ahead (".mibc"), or what the
    /// runtime reads.</param>
    public static void Run(string file)
    {
        file = Path.GetFullPath(file);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        using var profile = file.EndsWith(".mibc", StringComparison.Ordinal) ? new CompiledMethodRecorder() : null;
        // What a start needs lies in a file beside it.
        if (profile is null)
            JitWarmup.BeginRecording(Path.Combine(Path.GetDirectoryName(file)!, JitWarmup.StartProfile));
        var home = Directory.CreateTempSubdirectory("rehearsal-").FullName;
        Visit(home, CompleteOnboarding);
        Visit(home, host =>
        {
            ReachFirstPage(host);
            if (profile is null)
                JitWarmup.BeginRecording(file);
            OpenPages(host);
        });
        Directory.Delete(home, recursive: true);
        JitWarmup.EndRecording();
        profile?.Save(file);
    }

    private static void Visit(string home, Action<HeadlessHost> act)
    {
        using HeadlessHost host = new(program: new("Rehearsal") { Folders = Folders.CreateBelow(home) })
        {
            // Other threads get time in each frame.
            HasPendingWork = static () => true,
        };
        using var cloud = Open(OwnCloud(host));
        Startup.Begin(host.Stage, cloud);
        host.Stage.MicrophoneConsent.IsGiven = true;
        act(host);
        // The pages write as they end.
        host.Stage.Dispose();
    }

    private static void CompleteOnboarding(HeadlessHost host)
    {
        foreach (var answer in Answers)
        {
            host.WaitFor(answer);
            host.Step(40);
            host.Click(answer);
        }

        ReachFirstPage(host);
    }

    private static void OpenPages(HeadlessHost host)
    {
        Progression.Complete(Song);
        host.Step(90);
        foreach (var page in Pages)
        {
            _ = RouterSingleton.PushUrl(page);
            host.Step(90);
        }

        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(static data => data with { TutorialShown = true });
        _ = RouterSingleton.PushUrl(Song);
        host.WaitFor("Bar 0");
        host.Click("Play");
        host.Step(600);
    }

    /// <summary>One that welcomes nobody with questions.</summary>
    public static Cloud NewCloud(HeadlessHost host) => NewCloud(host, OwnCloud(host));

    /// <summary>On a server the options need its operator's key, for something is published there.</summary>
    public static Cloud NewCloud(HeadlessHost host, CloudOptions options)
    {
        var cloud = Open(options);
        var published = cloud.Configuration.PublishAsync("t3_template_onboarding_rc", "");
        host.WaitUntil(() => published.IsCompleted);
        return cloud;
    }

    private static CloudOptions OwnCloud(HeadlessHost host) =>
        new(Path.Combine(host.Folders.Data, "cloud.db"), host.Folders.Data) { ContentFolder = host.Folders.Content };

    private static Cloud Open(CloudOptions options)
    {
        var cloud = Task.Run(() => Startup.OpenCloud(options)).GetAwaiter().GetResult();
        cloud.RaiseEventsIn(SynchronizationContext.Current);
        return cloud;
    }

    /// <summary>The whole application, up to its first page.</summary>
    public static void Begin(HeadlessHost host, Cloud cloud)
    {
        Startup.Begin(host.Stage, cloud);
        host.Stage.MicrophoneConsent.IsGiven = true;
        ReachFirstPage(host);
    }

    private static void ReachFirstPage(HeadlessHost host) =>
        // Years take a while to come along to a server.
        host.StepUntil(static () => TirroLogic.Instance is { AppReadyPromise.IsResolved: true }, frames: 50_000);
}
