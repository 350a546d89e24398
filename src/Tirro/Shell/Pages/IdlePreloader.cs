using System.Diagnostics;
using Modules.Init;
using Tirro.Model;

namespace Tirro.Shell;

/// <summary>While the learner reads, makes ready what the next page will need, a little in each frame.</summary>
internal sealed class IdlePreloader(IEnumerable<PageView> likely) : Behaviour
{
    /// <summary>Seconds after the last touch or change of pages.</summary>
    private const double Rest = 0.1;

    /// <summary>Who has done nothing for so long, and hears nothing, doesn't notice that everything stands still for a
    /// moment.</summary>
    private const double MinIdleSeconds = 1;

    /// <summary>Of a frame, in milliseconds. What has begun goes on to its end.</summary>
    private const double Share = 3;

    private readonly Queue<Action> _preloads =
        new(likely.SelectMany(static page => new[] { page.Build, page.BuildContent }));
    private double _idleSince;
    private bool _hasBegun;

    /// <summary>How much was left to make ready when memory was last tidied up.</summary>
    private int? _tidiedAt;

    public required NavigationController Navigation { get; init; }

    /// <summary>A new learner reads questions before there is a page.</summary>
    private bool IsReading => Navigation.State == TransitionState.None
        && (Navigation.CurrentView is not null || PopupManager.Instance is { IsPopupShown: true });

    protected override void UpdateStep()
    {
        var stage = Stage.Running;
        var now = stage.Clock.UnscaledTime;
        if (!IsReading || stage.Pointers.Touches.Count > 0)
        {
            _idleSince = now;
        }
        else if (now - _idleSince >= Rest)
        {
            Begin();
            if (Prepare(stage.Renderer))
                stage.RequestFrame();
            else if (now - _idleSince >= MinIdleSeconds && stage.Mixer.IsSilent)
                CollectGarbage();
        }
    }

    /// <summary>What other threads can do.</summary>
    private void Begin()
    {
        if (_hasBegun)
            return;
        _hasBegun = true;
        Task.Run(JitWarmup.CompilePages).LogErrors();
        ReadChords().LogErrors();
    }

    private static async Task ReadChords()
    {
        var configuration = await ServiceManager.Get<IContentConfiguration>();
        await configuration.ReadChords(CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning);
    }

    /// <summary>False once the queues are empty, or pages still have to wait for the first one.</summary>
    private bool Prepare(SceneRenderer painter)
    {
        var begin = Stopwatch.GetTimestamp();
        while (Stopwatch.GetElapsedTime(begin).TotalMilliseconds < Share)
        {
            if (Navigation.CurrentView is not null && _preloads.TryDequeue(out var build))
                build();
            else if (!painter.Prepare())
                return false;
        }

        return true;
    }

    /// <summary>Once while a new learner is welcomed, and once when all is ready.</summary>
    private void CollectGarbage()
    {
        if (_tidiedAt == _preloads.Count)
            return;
        _tidiedAt = _preloads.Count;
        StartRoutine(CollectGarbageAfterFrame(isMoreToCome: _preloads.Count > 0));
    }

    /// <summary>While the main thread sleeps until the next frame, for it takes longer than one.</summary>
    private static IEnumerator<Wait> CollectGarbageAfterFrame(bool isMoreToCome)
    {
        yield return Wait.EndOfFrame;
        Task.Run(() =>
        {
            GarbageCollection.Collect();
            if (isMoreToCome)
                GarbageCollection.Postpone();
        }).LogErrors();
    }
}
