using Tirro.UI;

namespace Tirro.Songs;

/// <summary>Builds the picture of a playlist, in the colours of its first two chords. Favourites have fixed
/// colours.</summary>
internal static class PlaylistPicture
{
    public static SceneObject Build(
        RectNode rect, bool isFavourites, IReadOnlyList<string> chords, float radius = 12)
    {
        var (firstColour, secondColour) = isFavourites ? (Theme.ChordColour("C"), Theme.ChordColour("D"))
            : chords is [var first, ..]
                ? (Theme.ChordColour(first), Theme.ChordColour(chords.ElementAtOrDefault(1) ?? first))
            : (Theme.Colour("blue/400"), Theme.Colour("blue/100"));
        return Pictures.Song(rect, isFavourites ? "heart" : "playlist", firstColour, secondColour, radius);
    }
}
