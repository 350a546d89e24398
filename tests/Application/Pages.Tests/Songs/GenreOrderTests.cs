/*
 * Checks how the genre cards are arranged and how they get their wave numbers, by calling the
 * static methods of GenreCarouselRenderer on small JSON objects.
 */
using Tirro.Songs;

namespace Pages.Tests;

public sealed class GenreOrderTests
{
    /// <summary>
    /// Preferred genres come first, in the order given, and "Christian" is enough to find
    /// "Christian &amp; Gospel". Rock, Pop and Latin follow unless already placed, then the rest in
    /// their old order. Without a preference nothing moves.
    /// </summary>
    [Theory]
    [InlineData(null, "Blues Christian & Gospel Jazz Latin Pop Rock")]
    [InlineData("Pop,Latin", "Pop Latin Rock Blues Christian & Gospel Jazz")]
    [InlineData("Christian", "Christian & Gospel Rock Pop Latin Blues Jazz")]
    public void PutsTheLearnersGenresFirst(string? preferred, string order)
    {
        var genres = new[] { "Blues", "Christian & Gospel", "Jazz", "Latin", "Pop", "Rock" }
            .Select(static title => JsonNode.Object(("title", title)));
        Assert.Equal(order, string.Join(
            ' ', GenreCarouselRenderer.OrderByPreference(genres, preferred).Select(static genre => genre["title"].AsText)));
    }

    [Fact]
    public void AssignsAWaveToCardsWithoutOne()
    {
        // The number comes from the position, counting 1 to 4 and starting again, so the fifth
        // card gets 1. The second card keeps its 7 but still uses up its turn.
        var genres = Enumerable.Range(0, 6).Select(
            static i => i == 1 ? JsonNode.Object(("wave", 7)) : JsonNode.Object(("title", $"{i}")));
        Assert.Equal(
            [1, 7, 3, 4, 1, 2], GenreCarouselRenderer.WithWaves(genres).Select(static card => card["wave"].AsInt));
    }
}
