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

    private static string IconOf(string genre) => genre switch
    {
        "Folk" or "Country" => "ukulele",
        "Traditional" or "Singalong" => "songs",
        "Children" => "sparkle",
        "Love" => "heart",
        _ => "jam",
    };
}
