using System.Net;
using System.Net.Http.Json;
using Backend;
using Tirro;
using Tirro.Model;
using Tirro.Shell;

namespace Support;

/// <summary>Tests the whole application, as a learner uses it.</summary>
public abstract class ApplicationTest : CloudTest
{
    /// <summary>Leaves only the first three songs, so that tests are quick and don't depend on new songs.</summary>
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

    /// <summary>Waits for the published launch options. A start waits for them for three seconds at most, which pass at
    /// once in a test.</summary>
    public static void WaitForOptions(HeadlessHost host)
    {
        host.StepUntil(static () => TirroLogic.Instance is not null);
        host.WaitUntil(static () => !TirroLogic.Instance!.Options.Ready.IsPending);
    }

    /// <summary>Starts the application, and waits until the splash has gone. Other pages aren't loaded ahead, for that
    /// takes longer than most tests.</summary>
    protected void Open()
    {
        Startup.Begin(Host.Stage, Cloud);
        if (Cloud is { SimulatesOffline: false, Interceptor: null })
            WaitForOptions(Host);
        Host.StepUntil(() => IsLoaded("Main"));
        Host.Stage.Scenes.Find<IdlePreloader>()!.Enabled = false;
        Host.StepUntil(() => !Host.Stage.IsUserWaiting);
        Host.StepQuicklyUntil(() => IsOpen);
        WaitForContent();
    }

    /// <summary>Starts the application and opens a page.</summary>
    protected void Open(string address, Func<TirroModel, TirroModel>? learner = null)
    {
        Open();
        if (learner is not null)
            CoreModelLocator.CoreModel.Swap(learner);
        Host.StepWithoutDrawing();
        RouterSingleton.PushUrl(address);
        WaitForContent();
        Host.Step(30);
    }

    /// <summary>Waits for all requested content, except for requests that a test holds back.</summary>
    private void WaitForContent()
    {
        for (var frame = 0; frame < 60 && Host.HasPendingWork(); frame++)
            Host.StepWithoutDrawing();
    }

    /// <summary>Types a text that replaces the one in the field.</summary>
    protected void ReplaceText(string field, string text)
    {
        var input = Host.Find(field).GetBelow<TextField>()!;
        input.Activate();
        input.SelectAll();
        Host.Type(text);
        Host.Step();
    }
}
