using Modules.Init;

namespace Tirro.Browser;

/// <summary>A genre of the catalogue, which the build makes of the same list.</summary>
/// <param name="Weight">How many learners like it, against the others.</param>
internal sealed record SongGenre(string Title, string CardTitle, int Weight)
{
    private const int NamedByLearner = 50;

    private static readonly Lazy<JsonNode> Loaded =
        new(static () => JsonNode.Parse(Delivered.Document("music/genres.json")));

    private static readonly Lazy<IReadOnlyList<SongGenre>> Sorted = new(static () =>
    [
        .. Document["genres"].Items.Select(static genre => new SongGenre(
            genre["title"].AsText, genre[genre.Has("short") ? "short" : "title"].AsText, genre["weight"].AsInt))
            .OrderByDescending(static genre => genre.Weight),
    ]);

    /// <summary>The genres, with their weights and icons.</summary>
    public static JsonNode Document => Loaded.Value;

    /// <summary>All genres, those that most learners like first.</summary>
    public static IReadOnlyList<SongGenre> All => Sorted.Value;

    /// <summary>The genre's weight for a learner, much larger if it is among those that the learner has named.</summary>
    /// <param name="named">Separated by commas.</param>
    public int WeightFor(string? named) => Weight + NamedByLearner * (named ?? "")
        .Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)
        .Count(piece => Title.Contains(piece, StringComparison.OrdinalIgnoreCase));
}
