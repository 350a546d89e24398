using Modules.Init;

namespace Tirro.Browser;

/// <summary>A genre of the catalogue, which the build makes of the same list.</summary>
/// <param name="Weight">How many learners like it, against the others.</param>
internal sealed record SongGenre(string Title, string CardTitle, int Weight)
{
    private const int NamedByLearner = 50;

    private static readonly Lazy<JsonNode> Document =
        new(static () => JsonNode.Parse(Delivered.Document("music/genres.json")));

    private static readonly Lazy<IReadOnlyList<SongGenre>> Sorted = new(static () =>
    [
        .. Document.Value["genres"].Items.Select(static genre => new SongGenre(
            genre["title"].AsText, genre[genre.Has("short") ? "short" : "title"].AsText, genre["weight"].AsInt))
            .OrderByDescending(static genre => genre.Weight),
    ]);

    private static readonly Lazy<Dictionary<string, string>> Pictures = new(static () =>
        Document.Value["genres"].Items.SelectMany(static genre => genre["includes"].Items.Prepend(genre["title"])
            .Select(name => (name.AsText, genre["icon"].AsText)))
            .Concat(Document.Value["pictures of others"].Members
                .Select(static other => (other.Key, other.Value.AsText))).ToDictionary());

    /// <summary>What most learners like comes first.</summary>
    public static IReadOnlyList<SongGenre> All => Sorted.Value;

    /// <summary>Also of genres that only other catalogues have; none if nobody knows it.</summary>
    public static string? PictureOf(string genre) => Pictures.Value.GetValueOrDefault(genre);

    /// <summary>What the learner has named, between commas, counts for much more.</summary>
    public int WeightFor(string? named) => Weight + NamedByLearner * (named ?? "")
        .Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)
        .Count(piece => Title.Contains(piece, StringComparison.OrdinalIgnoreCase));
}
