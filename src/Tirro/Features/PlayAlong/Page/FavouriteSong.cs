/*
 * Toggles whether the open song is among the favourites, and shows this as a filled or plain
 * heart. Follow must come first, since it creates the cursor that the icon and the click handler
 * share. The state lives in the view model alone: a click swaps the cursor, and its setter builds
 * a new model with changed favourites.
 */
using Tirro.Model;
using Tirro.UI;

namespace Tirro.PlayAlong;

using Orvo.Core;

/// <summary>The button that marks the open song as a favourite.</summary>
internal sealed class FavouriteSong
{
    private readonly ButtonIconSwap _state;
    private IMutableObservable<bool>? _isFavourite;

    public FavouriteSong()
    {
        Icon look = new() { Shape = Theme.Icon("heart") };
        _state = new()
        {
            Image = look, On = ("heart-filled", "action-primary"), Off = ("heart", "text-primary"),
        };
        Object = new("Favourite")
        {
            new Touchable(), new Button { Clicked = { ToggleFavourite } }, new FocusRing(), new HoverShade(), _state,
            new SceneObject("Heart") { Anchored.Middle(24, 24), look },
        };
    }

    /// <summary>Raised with whether the song is a favourite now.</summary>
    public event Action<bool>? Changed;

    public SceneObject Object { get; }

    public bool IsFavourite => _isFavourite?.Value == true;

    /// <summary>
    /// The song id is read from the model at each evaluation, so the cursor isn't tied to the song
    /// that was open when Follow was called.
    /// </summary>
    public void Follow(IMutableObservable<TirrookeViewModel> view) => _state.Model = _isFavourite = view.CursorGetSet(
        static v => v.MySongs.Favourites.ContainsKey(v.TirrookeData.currentSongId ?? ""), SetFavoriteStatus);

    private static TirrookeViewModel SetFavoriteStatus(TirrookeViewModel view, bool isFavourite) =>
        view.TirrookeData.currentSongId is not { Length: > 0 } song ? view : view with
        {
            MySongs = view.MySongs with
            {
                Favourites = isFavourite
                    ? view.MySongs.Favourites.Assoc(song, PlaylistData.Now) : view.MySongs.Favourites.Dissoc(song),
            },
        };

    /// <summary>
    /// The callback reads IsFavourite again instead of capturing the inverted value.
    /// </summary>
    private void ToggleFavourite() =>
        _isFavourite?.Swap(static isFavourite => !isFavourite, () => Changed?.Invoke(IsFavourite));
}
