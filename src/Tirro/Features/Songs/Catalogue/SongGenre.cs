using Modules.Init;

namespace Tirro.Songs;

/// <summary>A genre of the song catalogue. The list of genres is a packaged file, which the build also reads.</summary>
/// <param name="Title">Its name in the catalogue.</param>
/// <param name="CardTitle">Its name on a card, which may be shorter.</param>
/// <param name="Weight">How popular it is, compared to others.</param>
internal sealed record SongGenre(string Title, string CardTitle, int Weight)
{
    /// <summary>Added to the weight of a genre that the learner has chosen.</summary>
    private const int PreferredWeight = 50;

    private static readonly Lazy<JsonNode> Loaded =
        new(static () => JsonNode.Parse(AssetProviderFactory.ReadPackagedText("music/genres.json")));

    private static readonly Lazy<IReadOnlyList<SongGenre>> Sorted = new(static () =>
    [
        .. Document["genres"].Items.Select(static genre => new SongGenre(
            genre["title"].AsText, genre[genre.Has("short") ? "short" : "title"].AsText, genre["weight"].AsInt))
            .OrderByDescending(static genre => genre.Weight),
    ]);

    /// <summary>The list of genres, with their weights and icons.</summary>
    public static JsonNode Document => Loaded.Value;

    /// <summary>All genres, the most popular first.</summary>
    public static IReadOnlyList<SongGenre> All => Sorted.Value;

    /// <summary>Returns the weight of the genre for a learner, which is much larger if they have chosen it.</summary>
    /// <param name="preferredGenres">The chosen genres, separated by commas.</param>
    public int WeightFor(string? preferredGenres) => Weight + PreferredWeight * (preferredGenres ?? "")
        .Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)
        .Count(name => Title.Contains(name, StringComparison.OrdinalIgnoreCase));
}
