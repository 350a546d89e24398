using System.Net;
using System.Net.Http.Json;
using Backend;
using Orvo.Remoting;
using Tirro;
using Tirro.Model;
using Tirro.Shell;

namespace Support;

/// <summary>Runs the whole application on a headless host.</summary>
public abstract class ApplicationTest : CloudTest
{
    /// <summary>The ids of all songs but the first three, which are hidden to make the tests faster and independent of
    /// new songs.</summary>
    private static readonly string[] WithdrawnSongs = [.. Enumerable.Range(104, 896).Select(static id => $"{id}")];

    protected ApplicationTest()
    {
        Cloud.Web.Interceptor = static request => Task.FromResult(
            request.RequestUri?.AbsolutePath != "/songs/blacklist.json" ? null
                : new HttpResponseMessage(HttpStatusCode.OK)
                {
                    Content = JsonContent.Create(new { songs = WithdrawnSongs }),
                });
    }

    protected bool IsOpen => IsLoaded("Main") && !IsLoaded("Splash");

    protected bool IsLoaded(string scene) => Host.Stage.Scenes.Loaded.Any(s => s.Name == scene);

    /// <summary>Waits for the remote configuration. The application itself waits at most three seconds, which pass in
    /// no time in a test, and then shows the onboarding.</summary>
    public static void AwaitOptions(HeadlessHost host)
    {
        host.StepUntil(static () => TirroLogic.Instance is not null);
        host.WaitUntil(static () => !TirroLogic.Instance!.Options.Ready.IsPending);
    }

    /// <summary>Starts the application, and waits until the splash screen is gone. Pages aren't preloaded, which would
    /// take longer than the tests.</summary>
    protected void Open()
    {
        Startup.Begin(Host.Stage, Cloud);
        if (Cloud is { IsOffline: false, Interceptor: null })
            AwaitOptions(Host);
        Host.StepUntil(() => IsLoaded("Main"));
        Host.Stage.Scenes.Find<IdlePreloader>()!.Enabled = false;
        Host.StepUntil(() => !Host.Stage.IsHurried);
        Host.StepQuicklyUntil(() => IsOpen);
        Settle();
    }

    /// <summary>Starts the application, and opens a page.</summary>
    protected void Open(string address, Func<TirroModel, TirroModel>? learner = null)
    {
        Open();
        if (learner is not null)
            CoreModelLocator.CoreModel.Swap(learner);
        Host.StepWithoutDrawing();
        RouterSingleton.PushUrl(address);
        Settle();
        Host.Step(30);
    }

    /// <summary>Waits until all requested data are loaded, unless the test holds them back.</summary>
    private void Settle()
    {
        for (var frame = 0; frame < 60 && Host.IsAwaited(); frame++)
            Host.StepWithoutDrawing();
    }

    /// <summary>Replaces the text in a field.</summary>
    protected void Fill(string field, string text)
    {
        var input = Host.Find(field).GetBelow<TextField>()!;
        input.Activate();
        input.SelectAll();
        Host.Type(text);
        Host.Step();
    }
}
