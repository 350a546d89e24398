using Modules.Init;
using Tirro.Learn;
using Tirro.Shell;
using Tirro.Songs;
using Tirro.UI;

namespace Tirro.Tuner;

/// <summary>Offers songs by their genre to a learner whose ukulele is in tune. It closes as soon as another page is
/// opened.</summary>
public sealed class TunerToPlayPopup : LifecycleBehaviour
{
    private const string GenresFile = "genre_carousel.json";
    private const float RowHeight = 108;
    private const float VeilFadeSeconds = 0.3f;

    private readonly ContentItemRenderer _carousel;
    private readonly Dismissible _dismissible;

    private TunerToPlayPopup(ContentItemRenderer carousel, Dismissible dismissible)
    {
        _carousel = carousel;
        _dismissible = dismissible;
    }

    public Promise Dismissed => PopupManager.ResolveOnPageLeft(_dismissible.Dismissed, "").Then(static _ => { });

    public static SceneObject Build(out TunerToPlayPopup popup)
    {
        var row = HorizontalListRenderer.Build().With(new LayoutElement { Preferred = new(-1, RowHeight) });
        TunerToPlayPopup? content = null;
        var sheet = SheetFrame.Build("Songs to play", dismissible =>
        {
            content = new(row.Get<HorizontalListRenderer>()!, dismissible);
            return
            [
                SheetFrame.Header(
                    Pictures.Medal(Anchored.Left(0, 60, 60), "check", "success gradient"), "Your ukulele is in tune!",
                    "What would you like to play?", dismissible.Dismiss),
                row, Buttons.Primary("Find a song", GoToPlay),
                .. Progression.IsBeforeFirstChord()
                    ? [Buttons.Tertiary("Go to your lessons", GoToLessons)] : Array.Empty<SceneObject>(),
            ];
        });
        popup = content ?? throw new InvalidOperationException("The sheet has no content.");
        return sheet.With(popup);
    }

    /// <summary>Shows the popup, unless another popup is pending or the learner has left the page meanwhile.</summary>
    public static async Task Offer(IContentRenderingContext page)
    {
        if (PopupManager.WaitForPendingPopups.IsPending)
            return;
        var url = RouterSingleton.CurrentUrl;
        var popups = await ServiceManager.DependOn<PopupManager>(typeof(TunerToPlayPopup));
        var genres = await page.Assets.Json(GenresFile);
        await PopupManager.WaitForPendingPopups;
        if (RouterSingleton.CurrentUrl != url)
            return;
        var sheet = Build(out var popup);
        popup.Render(genres, page);
        popups.Enqueue(sheet, popup.Dismissed);
    }

    public static void GoToPlay() => RouterSingleton.ReplaceCurrentUrl("play/?q=", route: true);

    private static void GoToLessons() =>
        RouterSingleton.ReplaceCurrentUrl(PathProgress.WholePathUrl, route: true);

    public void Render(JsonNode genres, IContentRenderingContext tunePage) => _carousel.Render(genres, tunePage);

    protected override void EnableStep()
    {
        base.EnableStep();
        // Hides the veil behind the popup, so that the learner still sees that the last string is in tune.
        TirroPopupVeilHelper.Instance?.SetVeilAlpha(0, 0);
    }

    /// <summary>Restores the veil for the next popup.</summary>
    protected override void DisableStep()
    {
        TirroPopupVeilHelper.Instance?.SetVeilAlpha(1, VeilFadeSeconds);
        base.DisableStep();
    }
}
