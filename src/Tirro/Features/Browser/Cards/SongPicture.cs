using Tirro.UI;

namespace Tirro.Browser;

/// The picture of a song, by its genre and its chords.
internal static class SongPicture
{
    private const string Plain = "C";

    public static SceneObject Build(RectNode place, string genre, IReadOnlyList<string> chords)
    {
        var first = chords.FirstOrDefault(Plain);
        return Pictures.Song(place, IconOf(genre), first, chords.ElementAtOrDefault(1) ?? first);
    }

    /// In the colours of the first two chords of its songs.
    public static SceneObject OfList(
        RectNode place, bool isFavourites, IReadOnlyList<string> chords, float radius = 12)
    {
        var first = chords.FirstOrDefault(Plain);
        var second = chords.FirstOrDefault(chord => chord[0] != first[0], first);
        return Pictures.Song(place, isFavourites ? "heart" : "playlist", first, second, radius);
    }

    private static string IconOf(string genre) => genre switch
    {
        "Folk" or "Country" or "Hawaiian" => "ukulele",
        "Traditional" or "Singalong" => "songs",
        "Children" or "Children's" => "sparkle",
        "Love" => "heart",
        _ => "jam",
    };
}
