/*
 * Shows a heart that adds the open song to the favourites in the view model, or removes it. Bind
 * derives a boolean cursor from the model and shares it between the icon swap and this class. A
 * click inverts that cursor, whose setter writes the favourites back. Until Bind is called, clicks
 * do nothing and IsFavourite is false.
 */
using Tirro.Model;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>The heart button that marks the open song as a favourite.</summary>
internal sealed class FavouriteButton
{
    private readonly ButtonIconSwap _iconSwap;
    private IMutableObservable<bool>? _isFavourite;

    public FavouriteButton()
    {
        Icon icon = new() { Shape = Theme.Icon("heart") };
        _iconSwap = new()
        {
            Image = icon, On = ("heart-filled", "action-primary"), Off = ("heart", "text-primary"),
        };
        Object = new("Favourite")
        {
            new Touchable(), new Button { Clicked = { ToggleFavourite } }, new FocusRing(), new HoverShade(), _iconSwap,
            new SceneObject("Heart") { Anchored.Middle(24, 24), icon },
        };
    }

    /// <summary>Raised with whether the song is a favourite now.</summary>
    public event Action<bool>? Changed;

    public SceneObject Object { get; }

    public bool IsFavourite => _isFavourite?.Value == true;

    public void Bind(IMutableObservable<TirrookeViewModel> view) => _iconSwap.Model = _isFavourite = view.CursorGetSet(
        static v => v.MySongs.Favourites.ContainsKey(v.TirrookeData.currentSongId ?? ""), SetFavoriteStatus);

    /// <summary>
    /// Without an open song the model is returned as it is, so a click then stores nothing. The
    /// getter tests only whether the key exists, not the time stored with it.
    /// </summary>
    private static TirrookeViewModel SetFavoriteStatus(TirrookeViewModel view, bool isFavourite) =>
        view.TirrookeData.currentSongId is not { Length: > 0 } song ? view : view with
        {
            MySongs = view.MySongs with
            {
                Favourites = isFavourite
                    ? view.MySongs.Favourites.Assoc(song, PlaylistData.Now) : view.MySongs.Favourites.Dissoc(song),
            },
        };

    private void ToggleFavourite() =>
        _isFavourite?.Swap(static isFavourite => !isFavourite, () => Changed?.Invoke(IsFavourite));
}
