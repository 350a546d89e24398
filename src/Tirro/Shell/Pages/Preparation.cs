using System.Diagnostics;
using Modules.Audio;
using Modules.Init;
using Tirro.Model;

namespace Tirro.Shell;

/// While the learner reads, makes ready what the next page will need, a little in each frame.
internal sealed class Preparation(IEnumerable<PageView> likely) : Behaviour
{
    /// Seconds after the last touch or change of pages.
    private const double Rest = 0.2;

    /// Of a frame, in milliseconds. What has begun goes on to its end.
    private const double Share = 3;

    private readonly Queue<Action> _likely =
        new(likely.SelectMany(static page => new[] { page.Build, page.BuildContent }));
    private double _calmSince;
    private bool _hasBegun, _hasEnded;

    public required NavigationController Navigation { get; init; }

    /// One that has no place to keep anything ends before the rest would pay.
    private static bool IsLong => Stage.Running.Host.Program.Folders is not null;

    /// A new learner reads questions before there is a page.
    private bool IsReading => Navigation.State == TransitionState.None
        && (Navigation.CurrentView is not null || PopupManager.Instance is { IsPopupOpen: true });

    protected override void UpdateStep()
    {
        var stage = Stage.Running;
        var now = stage.Clock.UnscaledTime;
        var isReading = IsReading;
        if (isReading && !_hasBegun)
            Begin(stage);
        if (!isReading || stage.Pointers.Touches.Count > 0)
            _calmSince = now;
        else if (now - _calmSince >= Rest)
            Prepare(stage.Painter);
    }

    /// What other threads can do.
    private void Begin(Stage stage)
    {
        _hasBegun = true;
        if (IsLong)
            NotedMethods.Compile(stage.Host.Folders.Cache);
        ReadChords().LogErrors();
    }

    private static async Task ReadChords()
    {
        var configuration = await ServiceManager.Get<IContentConfiguration>();
        await configuration.ReadChords(CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning);
    }

    private void Prepare(Painter painter)
    {
        var begin = Stopwatch.GetTimestamp();
        while (Stopwatch.GetElapsedTime(begin).TotalMilliseconds < Share)
            if (Navigation.CurrentView is not null && _likely.TryDequeue(out var build))
                build();
            else if (!painter.Prepare())
            {
                End();
                return;
            }
    }

    /// What leaves much to tidy up comes last.
    private void End()
    {
        if (_hasEnded || _likely.Count > 0)
            return;
        _hasEnded = true;
        Tidying.Begin();
        if (IsLong)
            PackagedSounds.PrepareAsync().LogErrors();
    }
}
