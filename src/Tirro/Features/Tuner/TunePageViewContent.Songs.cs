using Modules.Init;
using Orvo.UI;

namespace Tirro.Tune;

/// What comes after tuning.
public sealed partial class TunePageViewContent
{
    private const string Genres = "genre_carousel.json";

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
        popups.Enqueue(sheet, songs.Dismissed);
    }
}
