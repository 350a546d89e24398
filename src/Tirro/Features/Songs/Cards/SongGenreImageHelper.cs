namespace Tirro.Browser;

/// <summary>Which drawing stands for a genre of the catalogue.</summary>
internal static class SongGenreImageHelper
{
    public const string Unclassified = "songs";

    /// <summary>The names are those of the drawings among the icons.</summary>
    internal static readonly (string[] Genres, string Name)[] GenreToFileName =
    [
        (["Pop", "Teen pop", "R&B", "Electro"], "star"), (["Rock"], "flame"), (["Country", "Folk"], "hat"),
        (["Hawaiian"], "ukulele"), (["Christian & Gospel", "Religious"], "church"), (["80s"], "cassette"),
        (["90s"], "disc"), (["Soft rock", "Blues", "Rock 'n Roll"], "harmonica"), (["Soul", "Reggae"], "trumpet"),
        (["Alternative"], "practice"), (["Latin", "Latin Music", "Spanish"], "maracas"), (["Love"], "heart"),
        (["Rap"], "microphone"), (["Metal", "Hard/Metal", "Punk/Grunge"], "bolt"), (["Disco"], "disco-ball"),
        (["Children's", "Children's Music"], "sparkle"), (["Misc", "Traditional"], Unclassified),
    ];

    private static readonly Dictionary<string, string> Names = GenreToFileName
        .SelectMany(static row => row.Genres.Select(genre => (genre, row.Name))).ToDictionary();

    public static string GetImageName(string genre) => Names.GetValueOrDefault(genre, Unclassified);
}
