using System.Diagnostics;
using Modules.Init;
using Tirro.Model;

namespace Tirro.Shell;

/// While the learner reads, makes ready what the next page will need, a little in each frame.
internal sealed class Preparation(IEnumerable<PageView> likely) : Behaviour
{
    /// Seconds after the last touch or change of pages.
    private const double Rest = 0.1;

    /// Who has done nothing for so long, and hears nothing, doesn't notice that everything stands still for a moment.
    private const double LongRest = 1;

    /// Of a frame, in milliseconds. What has begun goes on to its end.
    private const double Share = 3;

    private readonly Queue<Action> _likely =
        new(likely.SelectMany(static page => new[] { page.Build, page.BuildContent }));
    private double _calmSince;
    private bool _hasBegun;

    /// How much was left to make ready when memory was last tidied up.
    private int? _tidiedAt;

    public required NavigationController Navigation { get; init; }

    /// A new learner reads questions before there is a page.
    private bool IsReading => Navigation.State == TransitionState.None
        && (Navigation.CurrentView is not null || PopupManager.Instance is { IsPopupShown: true });

    protected override void UpdateStep()
    {
        var stage = Stage.Running;
        var now = stage.Clock.UnscaledTime;
        if (!IsReading || stage.Pointers.Touches.Count > 0)
            _calmSince = now;
        else if (now - _calmSince >= Rest)
        {
            Begin(stage);
            if (!Prepare(stage.Painter) && now - _calmSince >= LongRest && stage.Mixer.IsSilent)
                Tidy();
        }
    }

    /// What other threads can do.
    private void Begin(Stage stage)
    {
        if (_hasBegun)
            return;
        _hasBegun = true;
        if (stage.Host.Program.Folders is { } folders)
            NotedMethods.Compile(folders.Cache);
        ReadChords().LogErrors();
    }

    private static async Task ReadChords()
    {
        var configuration = await ServiceManager.Get<IContentConfiguration>();
        await configuration.ReadChords(CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning);
    }

    /// False once the queues are empty, or pages still have to wait for the first one.
    private bool Prepare(Painter painter)
    {
        var begin = Stopwatch.GetTimestamp();
        while (Stopwatch.GetElapsedTime(begin).TotalMilliseconds < Share)
            if (Navigation.CurrentView is not null && _likely.TryDequeue(out var build))
                build();
            else if (!painter.Prepare())
                return false;
        return true;
    }

    /// Once while a new learner is welcomed, and once when all is ready.
    private void Tidy()
    {
        if (_tidiedAt == _likely.Count)
            return;
        _tidiedAt = _likely.Count;
        StartRoutine(TidyAfterFrame(isMoreToCome: _likely.Count > 0));
    }

    /// While the main thread sleeps until the next frame, for it takes longer than one.
    private static IEnumerator<Wait> TidyAfterFrame(bool isMoreToCome)
    {
        yield return Wait.EndOfFrame;
        Task.Run(() =>
        {
            Tidying.Begin();
            if (isMoreToCome)
                Tidying.PutOff();
        }).LogErrors();
    }
}
