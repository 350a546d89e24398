namespace Tirro.Songs;

/// <summary>Splits a song's title for places with little width.</summary>
internal static class SongCardText
{
    /// <summary>Stands in a title between the name of the tune and that of its new words.</summary>
    public const string WordsSeparator = " – ";

    /// <summary>Returns the name of the tune, and below it that of its new words with the artist: "Greensleeves" and
    /// "Moon in the Well · June Marlow".</summary>
    public static (string Title, string Details) Split(string title, string artist) =>
        title.Split(WordsSeparator, 2) is [var tune, var words] ? (tune, $"{words} · {artist}") : (title, artist);
}
