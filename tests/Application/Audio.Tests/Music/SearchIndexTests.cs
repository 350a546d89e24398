/*
 * Checks how phrases are split into trigrams and how the index weighs and lists songs by title,
 * artist, tag and chord. The constructor builds one index from TestContentProvider, whose overlay
 * adds tags and whose blacklist removes song 3; Search then turns results into "key:weight" texts
 * that can be compared at once.
 */
using Modules.Content.Music;
using Modules.Content.Search;

namespace Audio.Tests;

public sealed class SearchIndexTests
{
    private readonly MusicContentIndex _index = new();

    public SearchIndexTests() => _index.CreateIndex(new TestContentProvider());

    private string Search(string? phrase, params string[]? keywords) =>
        string.Join(' ', _index.Search(phrase, keywords).Select(static result => $"{result.Key}:{result.Weight}"));

    /// <summary>
    /// Words are put in lower case and padded with blanks, so "ab" gives three pieces, and the
    /// start and end of a word can be matched as well.
    /// </summary>
    [Theory]
    [InlineData(null, "")]
    [InlineData("ab", "  a, ab,ab ")]
    [InlineData("   ", "   ")]
    [InlineData(" Let \t It", "  l, le,let,et ,t  ,  i, it,it ")]
    public void SplitsAPhraseIntoTrigrams(string? phrase, string pieces) =>
        Assert.Equal(pieces, string.Join(',', Trigram.FromString(phrase)));

    /// <summary>
    /// Each matching trigram adds 1: "let" has four with its padding, so song 1 weighs 4. Song 3,
    /// "Let go", is withdrawn and missing. Song 9 has no title and is found through its artist.
    /// </summary>
    [Theory]
    [InlineData("", "1:1 2:1 9:1")]
    [InlineData("let", "1:4")]
    [InlineData("zq", "")]
    [InlineData("zqx", "")]
    [InlineData("e", "1:5 2:3")]
    [InlineData("Ann", "9:4")]
    public void FindsSongsByTitleAndArtist(string phrase, string found) => Assert.Equal(found, Search(phrase));

    [Fact]
    public void ARepeatedWordCountsOnce()
    {
        Index<int> index = new();
        index.Add(1, "The sea, the moon and the tide", 1);
        index.Add(1, "The Waves", 1);
        // "the" occurs three times in the first text and once in the second, yet its four trigrams
        // count once each for key 1.
        Assert.Equal([new(1, 4)], index.Search("the", null));
    }

    [Fact]
    public void AKeywordContainsNoTrigramOfASingleLetter() => Assert.DoesNotContain(
        Enumerable.Range(0, 500_000), static i => Trigram.FromKeyword($"tag {i}").Contains("e"));

    /// <summary>
    /// Song 2 matches by its chord alone and gets 1; song 1 has Am7 and the tag, which brings it to
    /// 3.
    /// </summary>
    [Fact]
    public void TagsWeighMoreThanChords() => Assert.Equal("1:3 2:1", Search("", "rock", "am"));

    [Fact]
    public void ListsSongsByTagAndChord()
    {
        Assert.Equal(["1"], _index.SongsByKeyword("ROCK"));
        // The overlay also tags 3 and 9, but 3 is withdrawn and 9 isn't among the songs.
        Assert.Equal(["2"], _index.SongsByKeyword("new"));
        // Asking for Am also finds the song with Am7, but Am7 doesn't find the one with plain Am.
        Assert.Equal(["1", "2"], _index.SongsByChord("Am"));
        Assert.Equal(["1"], _index.SongsByChord("Am7"));
        Assert.Equal(["Rock"], _index.Categories.Keys);
        Assert.Equal(["rock"], _index.TagsForCategory("Rock"));
    }

    /// <summary>
    /// A minor chord keeps its "m", while the one that begins "maj" must not be taken for minor.
    /// </summary>
    [Theory]
    [InlineData("Cmaj7", "C")]
    [InlineData("G7sus4", "G")]
    [InlineData("C6/9", "C")]
    [InlineData("F#m", "F#m")]
    [InlineData("Bb", "Bb")]
    public void FindsTheRootOfAChord(string chord, string root) =>
        Assert.Equal(root, MusicContentIndex.RootChord(chord));

    private sealed class TestContentProvider : IMusicContentProvider
    {
        public JsonNode? SongCatalog { get; } = JsonNode.Parse(
            """
            { "songs": [{ "1": { "title": "Let It Be", "tags": ["Rock"], "chords": ["Am7", "C"] },
            "2": { "title": "Sea", "chords": ["Am"] },
            "3": { "title": "Let go", "tags": ["Rock"] } }],
            "artists": [{ "a": { "name": "Ann", "songs": ["9", "3"] } }],
            "categories": [{ "title": "Rock", "tags": ["rock"] }, { "title": "None", "tags": [] }] }
            """);

        public JsonNode? CatalogOverlay { get; } = JsonNode.Parse("""{ "tags": { "New": ["2", "3", "9"] } }""");

        public JsonNode? SongBlacklist { get; } = JsonNode.Parse("""{ "songs": ["3"] }""");

        public JsonNode? GenreGroups => null;

        /// <summary>
        /// The index has to be built from the properties above; loading anything more would throw.
        /// </summary>
        public Promise Reload() => throw new InvalidOperationException();

        public Promise<string> ContentForSong(string id) => throw new InvalidOperationException();

        public Promise<JsonNode> LoadPublishInfo(string file) => throw new InvalidOperationException();
    }
}
