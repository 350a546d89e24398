using System.Diagnostics;
using Modules.Init;
using Tirro.Model;

namespace Tirro.Shell;

/// <summary>Builds pages and drawings in advance while the learner reads, a little in each frame.</summary>
internal sealed class IdlePreloader(IEnumerable<PageView> likelyPages) : Behaviour
{
    /// <summary>Preloading begins after this time without a touch or a page change.</summary>
    private const double PreloadDelaySeconds = 0.1;

    /// <summary>Seconds after which memory is collected. A learner who does and hears nothing doesn't notice the
    /// pause.</summary>
    private const double MinIdleSeconds = 1;

    /// <summary>Milliseconds of a frame after which no further work is begun.</summary>
    private const double MaxMillisecondsPerFrame = 3;

    private readonly Queue<Action> _preloads =
        new(likelyPages.SelectMany(static page => new[] { page.Build, page.BuildContent }));
    private double _idleSince;
    private bool _hasBegun;

    /// <summary>The length of the queue when memory was last collected.</summary>
    private int? _queueLengthAtCollection;

    public required NavigationController Navigation { get; init; }

    /// <summary>Whether something is shown to read: a page, or the first questions to a new learner.</summary>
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
        else if (now - _idleSince >= PreloadDelaySeconds)
        {
            StartBackgroundWork();
            if (PreloadSome(stage.Renderer))
                stage.RequestFrame();
            else if (now - _idleSince >= MinIdleSeconds && stage.Mixer.IsSilent)
                CollectGarbage();
        }
    }

    /// <summary>Starts the preloading that runs on other threads.</summary>
    private void StartBackgroundWork()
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

    /// <summary>Works for a part of a frame. False once nothing is left, or what is left has to wait for the first
    /// page.</summary>
    private bool PreloadSome(SceneRenderer renderer)
    {
        var begin = Stopwatch.GetTimestamp();
        while (Stopwatch.GetElapsedTime(begin).TotalMilliseconds < MaxMillisecondsPerFrame)
        {
            if (Navigation.CurrentView is not null && _preloads.TryDequeue(out var build))
                build();
            else if (!renderer.PrepareMemory())
                return false;
        }

        return true;
    }

    /// <summary>Collects memory once while a new learner answers questions, once when everything is preloaded, and after
    /// pages that have used much.</summary>
    private void CollectGarbage()
    {
        if (_queueLengthAtCollection == _preloads.Count && !GarbageCollection.IsDue)
            return;
        _queueLengthAtCollection = _preloads.Count;
        GarbageCollection.IsDue = false;
        StartRoutine(CollectGarbageAfterFrame(isMoreToCome: _preloads.Count > 0));
    }

    /// <summary>Collects on another thread after the frame, while the main thread sleeps: it takes longer than a
    /// frame.</summary>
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
