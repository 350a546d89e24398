using Tirro.Learn;
using Tirro.Shell;

namespace Tirro.Levels;

/// <summary>The URL of the page, and the diploma that it names. The diploma is null while the lessons are
/// loading.</summary>
/// <param name="DirectToClaimPage">Whether to skip the checklist if the diploma was claimed before.</param>
public sealed record DiplomaPageViewModel(
    Url Url = default, Diploma? SelectedDiplomaConfig = null, bool DirectToClaimPage = false);

/// <summary>Events of the page, each raised with the diploma's id.</summary>
public sealed class DiplomaPageSceneData
{
    public SceneEvent<string> OnDiplomaClaimed { get; init; } = new();

    public SceneEvent<string> OnDiplomaDownloaded { get; init; } = new();

    public SceneEvent<string> OnDiplomaCheckboxesFilled { get; init; } = new();
}

/// <summary>The common base of the view and the content of a diploma's page.</summary>
public abstract class DiplomaPageLink : ReactiveLink<DiplomaPageViewModel, DiplomaPageSceneData>;

/// <summary>The view of a diploma's page. It finds the diploma that the URL names.</summary>
internal sealed class DiplomaPageView : DiplomaPageLink.SceneView, IPageOpened
{
    private readonly Observable<DiplomaPageViewModel> _model = new(new());

    public static PageEntry Entry { get; } = new("diploma", "Diploma", Build);

    public override IMutableObservable<DiplomaPageViewModel> CreateViewModel() => _model;

    public void Opened(Url url)
    {
        _model.Value = new(url);
        LoadUrl(url).LogErrors();
    }

    /// <summary>Shows the diploma that the URL names once the lessons are loaded. An unknown one leads to the
    /// profile.</summary>
    private async Task LoadUrl(Url url)
    {
        if (ActivityDataManager.Instance is { } path)
            await path.DataLoaded;
        if (!Exists || !_model.Value.Url.Equals(url))
            return;
        if (ProgressionManager.Instance?.GetDiplomaConfig(url.Path.Trim('/')) is { } diploma)
        {
            _model.Value = new(url, diploma, url.QueryContains("claim"));
            return;
        }

        // The router is still opening this page. If the learner leaves it meanwhile, they aren't redirected.
        await RouterSingleton.LatestNavigation;
        if (RouterSingleton.CurrentUrl.StartsWith("diploma/"))
            await RouterSingleton.ReplaceCurrentUrl("profile/", route: true);
    }

    private static SceneObject Build() => ViewPage.Build("Diploma page", static page => new DiplomaPageView
    {
        SceneData = new()
        {
            OnDiplomaClaimed = { ProgressionAnalytics.OnDiplomaClaimed },
            OnDiplomaDownloaded = { ProgressionAnalytics.OnDiplomaDownloaded },
            OnDiplomaCheckboxesFilled = { ProgressionAnalytics.OnDiplomaCheckboxesFilled },
        },
        ViewContainer = new(page, static () => new DiplomaPageViewContent().Object),
    });
}
