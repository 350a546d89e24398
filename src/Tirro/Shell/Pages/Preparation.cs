using Modules.Init;
using Tirro.Model;

namespace Tirro.Shell;

/// While the learner reads, makes ready what the next page will need, a little in each frame.
internal sealed class Preparation(IEnumerable<PageView> likely) : Behaviour
{
    /// Seconds after the last touch or change of pages.
    private const double Rest = 0.5;

    private readonly Queue<Action> _likely =
        new(likely.SelectMany(static page => new[] { page.Build, page.BuildContent }));
    private double _calmSince;
    private bool _hasBegun;

    public required NavigationController Navigation { get; init; }

    /// A new learner reads questions before there is a page.
    private bool IsReading => Navigation.State == TransitionState.None
        && (Navigation.CurrentView is not null || PopupManager.Instance is { IsPopupOpen: true });

    protected override void UpdateStep()
    {
        var stage = Stage.Running;
        var now = stage.Clock.UnscaledTime;
        if (!IsReading || stage.Pointers.Touches.Count > 0)
            _calmSince = now;
        else if (now - _calmSince >= Rest)
            Prepare(stage);
    }

    private void Prepare(Stage stage)
    {
        if (!_hasBegun)
            Begin(stage);
        else if (!stage.Painter.Prepare() && Navigation.CurrentView is not null && _likely.TryDequeue(out var build))
            build();
    }

    /// What other threads can do.
    private void Begin(Stage stage)
    {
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
}
