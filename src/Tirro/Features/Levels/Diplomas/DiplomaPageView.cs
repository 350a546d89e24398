using Orvo.UI;
using Tirro.Learning;
using Tirro.Shell;

namespace Tirro.Rewards;

using Orvo.Core;

/// <summary>The model of the page. The diploma is null until it was found.</summary>
/// <param name="DirectToClaimPage">Whether the page begins with the name, because the diploma was claimed
/// before.</param>
public sealed record DiplomaPageViewModel(
    Url Url = default, Diploma? SelectedDiplomaConfig = null, bool DirectToClaimPage = false);

/// <summary>The page's events. Each has the diploma's id.</summary>
public sealed class DiplomaPageSceneData
{
    public SceneEvent<string> OnDiplomaClaimed { get; init; } = new();

    public SceneEvent<string> OnDiplomaDownloaded { get; init; } = new();

    public SceneEvent<string> OnDiplomaCheckboxesFilled { get; init; } = new();
}

public abstract class DiplomaPageLink : ReactiveLink<DiplomaPageViewModel, DiplomaPageSceneData>;

/// <summary>The view of a diploma's page. The address selects the diploma.</summary>
internal sealed class DiplomaPageView : DiplomaPageLink.SceneView, IPageOpened
{
    private readonly Observable<DiplomaPageViewModel> _model = new(new());

    public static PageEntry Entry { get; } = new("diploma", "Diploma", Build);

    public override IMutableObservable<DiplomaPageViewModel> CreateViewModel() => _model;

    public void Opened(Url address)
    {
        _model.Value = new(address);
        LoadUrl(address).LogErrors();
    }

    /// <summary>Finds the diploma, once the path is loaded.</summary>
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

        // The redirect has to wait until this page is open, and the learner may have left it by then.
        await RouterSingleton.Navigation;
        if (RouterSingleton.CurrentUrl.StartsWith("diploma/"))
            await RouterSingleton.ReplaceCurrentUrl("profile/", route: true);
    }

    private static SceneObject Build() => ViewPage.Of("Diploma page", static page => new DiplomaPageView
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
