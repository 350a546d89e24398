using System.Net;
using System.Net.Http.Json;
using Backend;
using Orvo.Remoting;
using Tirro;
using Tirro.Model;
using Tirro.Shell;

namespace Support;

/// <summary>The whole application, as a learner has it before them.</summary>
public abstract class ApplicationTest : CloudTest
{
    /// <summary>The first three songs are enough for a test, and stay three however many are written.</summary>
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

    /// <summary>A start waits for them no longer than three seconds, which are over in no time here, and then welcomes
    /// a new learner.</summary>
    public static void AwaitOptions(HeadlessHost host)
    {
        host.StepUntil(static () => TirroLogic.Instance is not null);
        host.WaitUntil(static () => !TirroLogic.Instance!.Options.Ready.IsPending);
    }

    /// <summary>Until the splash has made way. Only the pages that a test opens are made: all others cost more than the
    /// tests.</summary>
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

    /// <summary>And on to a page, by a learner who has done what is told of them.</summary>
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

    /// <summary>Until all has come that was asked for, but for what a test holds back.</summary>
    private void Settle()
    {
        for (var frame = 0; frame < 60 && Host.IsAwaited(); frame++)
            Host.StepWithoutDrawing();
    }

    /// <summary>In place of what stands in the field.</summary>
    protected void Fill(string field, string text)
    {
        var input = Host.Find(field).GetBelow<TextField>()!;
        input.Activate();
        input.SelectAll();
        Host.Type(text);
        Host.Step();
    }
}
