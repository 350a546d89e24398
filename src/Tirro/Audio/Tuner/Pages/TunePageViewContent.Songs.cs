using Modules.Init;
using Orvo.UI;
using Tirro.Shell;

namespace Tirro.Tune;

/// What comes after tuning.
public sealed partial class TunePageViewContent
{
    private const string Genres = "genre_carousel.json";
    private const float VeilFade = 0.3f;

    /// Not while something else is shown, nor to whoever has gone elsewhere meanwhile.
    private async Task OfferSongs()
    {
        if (PopupManager.WaitForPendingPopups.IsPending)
            return;
        var place = RouterSingleton.CurrentUrl;
        var popups = await ServiceManager.DependOn<PopupManager>(typeof(TunePageViewContent));
        var genres = await Assets.Json(Genres);
        await PopupManager.WaitForPendingPopups;
        if (RouterSingleton.CurrentUrl != place)
            return;
        var sheet = TunerToPlayPopup.Build(out var songs);
        songs.Render(genres, this);
        popups.Enqueue(sheet, songs.Dismissed.Then(
            static _ => TirroPopupVeilHelper.Instance?.SetVeilAlpha(1, VeilFade)));
        // The learner still sees that the last string is in tune.
        TirroPopupVeilHelper.Instance?.SetVeilAlpha(0, VeilFade);
    }
}
