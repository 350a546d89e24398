using Tirro.Shell;

namespace Tirro.Songs;

[GenerateJson("genre_carousel")]
internal sealed partial record GenreCarouselItem() : CardItem
{
    /// <summary>The items of the genres, for pages that don't load them.</summary>
    public JsonNode Content { get; init; } = JsonNode.Missing;
}

/// <summary>Shows the genres as a row of cards, beginning with those that the learner has chosen when the application
/// was first started.</summary>
public sealed class GenreCarouselRenderer : ContentItemRenderer
{
    /// <summary>The number of wave patterns for the pictures of genres. Genres that name no pattern get them by
    /// turns.</summary>
    private const int WaveCount = 4;

    private readonly HorizontalListRenderer _row;

    private GenreCarouselRenderer(HorizontalListRenderer row) => _row = row;

    public static SceneObject Build()
    {
        var row = HorizontalListRenderer.Build();
        row.Add(RectNode.Fill());
        return new("Genres") { new Group(), new GenreCarouselRenderer(row.Get<HorizontalListRenderer>()!), row };
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        var genres = (context as PlayPageViewContent)?.Value.Content?["genres"]["content"]
            ?? new GenreCarouselItem(json).Content;
        UserProps.TryGetUserProperty("song_genre", out var preferredGenres);
        var cards = WithWaves(OrderByPreference(genres.Items, preferredGenres));
        _row.Render(JsonNode.Object(("id", json["id"]), ("content", JsonNode.Array(cards))), context);
    }

    /// <summary>Gives each genre without a wave pattern one.</summary>
    internal static IEnumerable<JsonNode> WithWaves(IEnumerable<JsonNode> genres) => genres.Select(
        static (genre, index) => genre.Has("wave") ? genre : genre.With("wave", index % WaveCount + 1));

    /// <summary>Sorts the genres by the learner's preference. If that is null, the order stays.</summary>
    internal static IEnumerable<JsonNode> OrderByPreference(IEnumerable<JsonNode> genres, string? preferredGenres)
    {
        return preferredGenres is null ? genres : genres.OrderByDescending(card => SongGenre.All.FirstOrDefault(
            genre => card["title"].AsText is var title && (title == genre.Title || title == genre.CardTitle))
            ?.WeightFor(preferredGenres) ?? 1);
    }
}
