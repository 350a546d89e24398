using Backend;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro;

/// <summary>Starts the application without a window and opens its pages, before anybody uses it, and notes what the
/// runtime had to compile: for the compiler that works ahead, and, of what it can't do, for the first visit of a
/// learner.</summary>
internal static class Rehearsal
{
    private const string Song = "karaoke/101/player/";

    /// <summary>What learners open first.</summary>
    public static IReadOnlyList<string> Pages { get; } =
    [
        "home/", "play/", Song, "tune/", "learn/", "learn/module_1_1.json", "practice/", "practice/chord/",
        "eartraining/", "profile/", "settings/", "menu/",
    ];

    /// <summary>The notes are written into this folder.</summary>
    public static void Run(string folder)
    {
        using CompiledMethods compiled = new();
        // Other threads get time in each frame.
        using HeadlessHost host = new() { IsAwaited = static () => true };
        using var cloud = NewCloud(host);
        Begin(host, cloud);
        NotedMethods.Begin(Directory.CreateDirectory(folder).FullName);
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
        NotedMethods.End();
        compiled.Save(Path.Combine(folder, "profile.mibc"));
    }

    /// <summary>One that welcomes nobody with questions.</summary>
    public static Cloud NewCloud(HeadlessHost host) => NewCloud(
        host, new(Path.Combine(host.Folders.Data, "cloud.db"), host.Folders.Data)
        {
            ContentFolder = host.Folders.Content,
        });

    /// <summary>On a server the options need its operator's key, for something is published there.</summary>
    public static Cloud NewCloud(HeadlessHost host, CloudOptions options)
    {
        var cloud = Task.Run(() => Startup.OpenCloud(options)).GetAwaiter().GetResult();
        cloud.RaiseEventsIn(SynchronizationContext.Current);
        var published = cloud.Configuration.PublishAsync("t3_template_onboarding_rc", "");
        host.WaitUntil(() => published.IsCompleted);
        return cloud;
    }

    /// <summary>The whole application, up to its first page.</summary>
    public static void Begin(HeadlessHost host, Cloud cloud)
    {
        Startup.Begin(host.Stage, cloud);
        host.Stage.MicrophoneConsent.IsGiven = true;
        // Years take a while to come along to a server.
        host.StepUntil(static () => TirroLogic.Instance is { AppReadyPromise.IsResolved: true }, frames: 50_000);
    }
}
