using Modules.Content.Music;
using Tirro.UI;

namespace Tirro.Browser;

/// <summary>The picture of a song, by its genre and its chords.</summary>
internal static class SongPicture
{
    private const string Plain = "C";

    public static SceneObject Build(RectNode place, string genre, IReadOnlyList<string> chords)
    {
        var first = chords.FirstOrDefault(Plain);
        return Pictures.Song(place, IconOf(genre), first, chords.ElementAtOrDefault(1) ?? first);
    }

    /// <summary>In the colours of the first two chords of its songs. The favourites always have the same.</summary>
    public static SceneObject OfList(
        RectNode place, bool isFavourites, IReadOnlyList<string> chords, float radius = 12)
    {
        var (first, second) = isFavourites ? (Looks.ChordColour("C"), Looks.ChordColour("D"))
            : chords is [var one, ..] ? (Looks.ChordColour(one), Looks.ChordColour(Other(one)))
            : (Looks.Colour("blue/400"), Looks.Colour("blue/100"));
        return Pictures.Song(place, isFavourites ? "heart" : "playlist", first, second, radius);

        string Other(string one) => chords.FirstOrDefault(chord => chord[0] != one[0], one);
    }

    /// <summary>What a list of songs asks of the learner, in the order of the names.</summary>
    public static string[] ChordsOf(IMusicContentService content, IEnumerable<string> songs) =>
    [
        .. songs.SelectMany(song => content.MusicAttributesForSong(content.SongForId(song)).Chords)
            .Distinct().Order(StringComparer.Ordinal),
    ];

    private static string IconOf(string genre) => genre switch
    {
        "Folk" or "Country" or "Hawaiian" => "ukulele",
        "Traditional" or "Singalong" or "Misc" => "songs",
        "Children" or "Children's" or "Children's Music" => "sparkle",
        "Love" or "Christian & Gospel" or "Religious" => "heart",
        "Rock" or "Alternative" or "Metal" or "Hard/Metal" or "Punk/Grunge" => "flame",
        "Latin" or "Latin Music" or "Spanish" => "strumming-hand",
        _ => "jam",
    };
}
