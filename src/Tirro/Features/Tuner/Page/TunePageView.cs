using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Tuner;

/// <summary>Reads from the page's URL how the learner has come to the tuner.</summary>
public sealed class TunePageView : TunePageLink.SceneView, IPageOpened
{
    private const string Yes = "True";

    private TunerType _tunerType;

    /// <summary>Raised with true if the learner has opened the tuner itself or leaves it, and with false on the way to
    /// a lesson or a song.</summary>
    public EngineEventWithBool OnEnterTuner { get; } = new();

    public void Opened(Url url) => LoadUrl(url);

    public void LoadUrl(Url url)
    {
        if (!url.QueryContains("navigate_back") && !url.QueryContains("hide_navigation"))
        {
            Enter(TunerType.Standard);
            return;
        }

        var type = _tunerType;
        if (url.GetQueryFirstParameter("navigate_back") == Yes)
            type = TunerType.Slim;
        if (url.GetQueryFirstParameter("hide_navigation") == Yes)
            type = TunerType.TunerFtux;
        Enter(type);
    }

    public override IMutableObservable<TunerViewModelData> CreateViewModel() =>
        CoreModelLocator.CoreModel.CursorTunePage().CursorGetSet(
            static page => new TunerViewModelData(page, page.TunerType), static (_, view) => view.TunePageData);

    protected override void DisableStep()
    {
        // Leaving the page also ends a tutorial that is still open.
        OnEnterTuner.Raise(true);
        SceneData.OnTunerTutorialCompleted.Raise();
        base.DisableStep();
    }

    private void Enter(TunerType type)
    {
        _tunerType = type;
        CoreModelLocator.CoreModel.CursorTunePage().Swap(page => page with { TunerType = type });
        OnEnterTuner.Raise(type == TunerType.Standard);
    }
}
