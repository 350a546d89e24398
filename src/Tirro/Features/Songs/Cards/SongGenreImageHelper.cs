namespace Tirro.Songs;

/// <summary>Finds the icon of a genre.</summary>
internal static class SongGenreImageHelper
{
    public const string Unclassified = "songs";

    /// <summary>The names of the icons by genre, including genres of other catalogues.</summary>
    private static readonly Lazy<Dictionary<string, string>> GenreToFileName = new(static () =>
    {
        var document = SongGenre.Document;
        var own = document["genres"].Items.SelectMany(static genre => genre["includes"].Items.Prepend(genre["title"])
            .Select(name => (name.AsText, genre["icon"].AsText)));
        var others = document["pictures of others"].Members.Select(static other => (other.Key, other.Value.AsText));
        return own.Concat(others).ToDictionary();
    });

    /// <summary>Returns the name of a genre's icon.</summary>
    public static string GetImageName(string genre) => GenreToFileName.Value.GetValueOrDefault(genre, Unclassified);
}
