/*
 * Checks the song search, its spelling guesses and empty-result messages, the popularity table,
 * and the play page rows and cards built from the same songs. The constructor waits for a music
 * service over the TestSongs catalogue, and Search combines it with a fresh index, the parsed
 * address, and the ids of hidden songs. Run yields song ids in order, and the tests read IsGuess,
 * ExplainEmptyResult and IsEmptiedByFilters only after it. Expected ids such as "3 2 4 1 9" depend
 * on the titles, chords and tags in that catalogue, so a change there can alter many cases here.
 */
using Modules.Content.Music;
using Modules.Content.Search;
using Tirro.Model;
using Tirro.Songs;

namespace Pages.Tests;

public sealed class SongSearchTests : StageTest
{
    private readonly IMusicContentService _songs;

    public SongSearchTests()
    {
        // The host is stepped until the task completes, so GetResult returns at once instead of
        // blocking the thread that has to do the work.
        var service = TestSongs.Service();
        Host.WaitUntil(() => service.IsCompleted);
        _songs = service.GetAwaiter().GetResult();
    }

    private SongSearch Search(string url, params string[] hidden) =>
        new(_songs, TestSongs.Index(), SearchParameters.From(Url.Parse(url)), hidden)
        {
            // After the heading, song 2 has the raw weight 1 and song 4 has 0.25; songs 1, 3 and 9
            // have none.
            Popularity = SongPopularity.Parse("song,weight:2,1:4,x,0.25", 1),
            HasBeenOpened = static song => song == "1",
        };

    /// <summary>
    /// Words may be chords, tags or parts of titles: "Bo" also finds song 2 through "Harbour", and
    /// "b flat" finds the Bb of song 4. Genres widen each other while other tags narrow: folk with
    /// rock gives 2, 4 and 1, and adding slow leaves 1. Several chords must all be present. A songs
    /// list keeps its own order, drops unknown ids and, when empty, finds nothing, but a text query
    /// is not confined to it: "songs=1+4&amp;q=lights" gives 2.
    /// </summary>
    [Theory]
    [InlineData("", "3 2 4 1 9")]
    [InlineData("?q=boats", "3 1 9")]
    [InlineData("?q=BOATS+nigh", "3")]
    [InlineData("?q=zzz", "")]
    [InlineData("?q=C", "2 1 9")]
    [InlineData("?q=g7", "1")]
    [InlineData("?q=C+Am", "2")]
    [InlineData("?q=c+am", "2")]
    [InlineData("?q=Bo", "3 2 1 9")]
    [InlineData("?q=Bo+", "3 2 1 9")]
    [InlineData("?q=f", "2 9")]
    [InlineData("?q=x", "")]
    [InlineData("?q=c,am", "2")]
    [InlineData("?q=C+and+am", "2")]
    [InlineData("?q=c+major", "2 1 9")]
    [InlineData("?q=b+flat", "4")]
    [InlineData("?q=G+seventh,+C", "1")]
    [InlineData("?q=a+minor", "3 2")]
    [InlineData("?q=folk", "2 1")]
    [InlineData("?q=Folk+songs", "2 1")]
    [InlineData("?q=slow+folk+song", "1")]
    [InlineData("?q=gospels", "3")]
    [InlineData("?q=2+chords", "1")]
    [InlineData("?q=slow+rain", "")]
    [InlineData("?q=gospel", "3")]
    [InlineData("?q=zzz&tag=Folk&tag=slow", "")]
    [InlineData("Around+the+fire", "2 1")]
    [InlineData("Around+the+fire?tag=slow", "")]
    [InlineData("?tag=folk&tag=", "2 1")]
    [InlineData("?tag=folk&tag=rock", "2 4 1")]
    [InlineData("?tag=folk&tag=rock&tag=slow", "1")]
    [InlineData("?tag=All+Songs", "3 2 4 1 9")]
    [InlineData("?songs=1+4+none", "1 4")]
    [InlineData("?songs=1+4&q=lights", "2")]
    [InlineData("?songs=1+2+4&chord=C", "1 2")]
    [InlineData("?songs=", "")]
    [InlineData("?chord=C", "2 1 9")]
    [InlineData("?chord=C&chord=Am", "2")]
    [InlineData("?chord=G7", "1")]
    [InlineData("?chord=C&chord=G7&isChordExclusive=true", "1")]
    [InlineData("?preferExtended=True", "3 2 1 4 9")]
    [InlineData("?vocalsfilter=vocalsonly", "1")]
    [InlineData("?vocalsfilter=NoVocalsOnly", "3 2 4")]
    public void FindsSongsInOrderOfRelevance(string url, string found) =>
        Assert.Equal(found, string.Join(' ', Search(url).Run()));

    [Fact]
    public void TitlesThatBeginWithTheTextComeFirst()
    {
        SongSearch search = new(_songs, TestSongs.Index(), SearchParameters.From(Url.Parse("?q=boats")), [])
        {
            // Song 1 alone has a weight, and all songs count as opened, so neither can put song 3
            // first. It leads because its title starts with "Boats", while that of song 1 is "'39
            // Boats".
            Popularity = SongPopularity.Parse("song,weight:1,1", 1), HasBeenOpened = static _ => true,
        };
        Assert.Equal("3", search.Run()[0]);
    }

    /// <summary>
    /// A result is a guess when letters were swapped or missing, or when the phrase has words the
    /// title lacks, as in "see the boats at night again". An unfinished word ("light") or a missing
    /// space ("harbourlights") still counts as a real match. "nightmare" is not taken for "night".
    /// </summary>
    [Theory]
    [InlineData("habrour", "2", true)]
    [InlineData("Harbour light", "2", false)]
    [InlineData("lihgts", "2", true)]
    [InlineData("nigt baots", "3", true)]
    [InlineData("habruor", "2", true)]
    [InlineData("guitar", "", false)]
    [InlineData("nightmare", "", false)]
    [InlineData("harbourlights", "2", false)]
    [InlineData("see the boats at night again", "3", true)]
    public void FindsSongsBySimilarWords(string phrase, string found, bool isGuess)
    {
        var search = Search("?q=" + phrase);
        Assert.Equal(found, string.Join(' ', search.Run()));
        Assert.Equal(isGuess, search.IsGuess);
    }

    /// <summary>
    /// A missing letter is forgiven in a word of four letters, but a replaced one is not, since
    /// "snow" and "slow" are both real words.
    /// </summary>
    [Theory]
    [InlineData("nigt", "night", true)]
    [InlineData("snow", "slow", false)]
    [InlineData("time", "tide", false)]
    public void AShortWordIsNotTakenForAnother(string typed, string word, bool isSimilar) =>
        Assert.Equal(isSimilar, Spelling.IsSimilar(typed, word));

    /// <summary>
    /// Song 3 is hidden. showHidden=true, in lower case only, turns the search round to hidden
    /// songs alone; "True" is treated as if it were absent.
    /// </summary>
    [Theory]
    [InlineData("?q=boats", "1 9")]
    [InlineData("?q=boats&showHidden=true", "3")]
    [InlineData("?q=boats&showHidden=True", "1 9")]
    public void HiddenSongsAreFoundOnlyAmongThemselves(string url, string found) =>
        Assert.Equal(found, string.Join(' ', Search(url, "3").Run()));

    /// <summary>
    /// Filters are blamed only if the search would find something without them. With song 3 hidden,
    /// "boats" still matches 1 and 9, neither of which has the chord E, hence "2 songs". "zzz"
    /// matches nothing even without the chord filter, so the message leaves filters out.
    /// </summary>
    [Theory]
    [InlineData("?q=zzz", "No songs found for 'zzz'.", false)]
    [InlineData("?q=zzz&chord=C", "No songs found for 'zzz'.", false)]
    [InlineData("?q=boats&chord=E", "No songs found for 'boats'; your filters are hiding 2 songs.", true)]
    [InlineData("?songs=4&tag=slow", "No songs found; your filters are hiding 1 song.", true)]
    [InlineData("?q=G7&tag=rock", "No songs found for 'G7'; your filters are hiding 1 song.", true)]
    [InlineData("?showHidden=true&q=lights", "No hidden songs found for 'lights'.", false)]
    public void ExplainsAnEmptyResult(string url, string message, bool helpsToClearFilters)
    {
        var search = Search(url, "3");
        Assert.Empty(search.Run());
        Assert.Equal(message + "\n\nPlease try another search.", search.ExplainEmptyResult());
        Assert.Equal(helpsToClearFilters, search.IsEmptiedByFilters);
    }

    /// <summary>
    /// Only the hidden song 3 matches "night". Its chord is Am, so chord=C would exclude it too,
    /// yet the message still names hiding as the cause and does not suggest clearing filters.
    /// </summary>
    [Theory]
    [InlineData("?q=night")]
    [InlineData("?q=night&chord=C")]
    public void SaysWhereAHiddenSongIs(string url)
    {
        var search = Search(url, "3");
        Assert.Empty(search.Run());
        Assert.Equal(
            "No songs found for 'night'; 1 song in this search is hidden.\n\n"
            + "Hidden songs are at the end of the Songs tab.",
            search.ExplainEmptyResult());
        Assert.False(search.IsEmptiedByFilters);
    }

    /// <summary>The row and the list behind "See all" have the same order.</summary>
    [Fact]
    public void JumpsBackIntoTheLatestSongsThatAreNotHidden()
    {
        MySongData learner = new() { HiddenSongs = ["3"] };
        // Each song is played a day after the one before it, so the latest first are 1, 3, 2, 4.
        // Without the hidden 3 that leaves 1, 2, 4: the row stops at its limit of 2, while the
        // link in the header lists all three.
        foreach (var (day, song) in new[] { "4", "2", "3", "1" }.Index())
            learner = learner with { PlayHistory = learner.PlayHistory.Assoc(song, new(2026, 12, 1 + day)) };
        PlayPageMacros macros = new(TestSongs.Index(), _songs, [], new(learner, new(), Ratings("4", "3", "2")));
        var row = macros.Table["recently_played"](JsonNode.Parse("""{ "title": "Jump back in", "limit": 2 }"""))
            .ToArray();
        Assert.Equal(["1", "2"], row[1]["content"].Items.Select(static card => card["id"].AsText));
        Assert.EndsWith("&songs=1+2+4", row[0]["link"].AsText);
        // The ratings were given in the order 4, 3, 2, so the latest first, without the hidden 3,
        // are 2 and 4.
        var rated = macros.Table["self_assessment_songs"](JsonNode.Object()).Last()["by_stars"]["3"];
        Assert.Equal(["2", "4"], rated.Items.Select(static song => song.AsText));

        static IAssocable<string, SongSelfAssessmentEvent> Ratings(params string[] songs) => songs.Index().Aggregate(
            (IAssocable<string, SongSelfAssessmentEvent>)new PersistentTrie<string, SongSelfAssessmentEvent>(),
            static (all, song) => all.Assoc(song.Item, new()
            {
                songId = song.Item, starAmount = 3, Timestamp = new(2026, 12, 1 + song.Index),
            }));
    }

    /// <summary>
    /// Song 3 is the only one tagged "new", so hiding it empties the row, while hiding song 1
    /// changes nothing.
    /// </summary>
    [Theory]
    [InlineData("1", "3")]
    [InlineData("3", "")]
    public void NewSongsAreInTheirRowUnlessTheyAreHidden(string hidden, string row)
    {
        PlayPageMacros macros = new(TestSongs.Index(), _songs, [], new(
            new() { HiddenSongs = [hidden] }, new(), new PersistentTrie<string, SongSelfAssessmentEvent>()));
        Assert.Equal(row, string.Join(' ',
            macros.Table["new_songs"](JsonNode.Parse("""{ "title": "New songs" }"""))
                .SelectMany(static item => item["content"].Items).Select(static card => card["id"].AsText)));
    }

    /// <summary>
    /// The unknown id "none" yields no card. The link takes lesson_number, 7, and not number, 3;
    /// its keys are in alphabetical order, and the artist is given by name, not by id.
    /// </summary>
    [Fact]
    public void LinksOfLessonSongsNameTheLesson()
    {
        var cards = SongCardFromId.CreateCards(_songs, new(JsonNode.Parse(
            """
            { "content": { "id": ["2", "none", "4"] }, "number": 3, "collection": "first", "lesson_number": 7 }
            """))).ToArray();
        Assert.Equal(2, cards.Length);
        Assert.Equal(
            "/karaoke/2/player/?artist=Ann&collection=first&id=2&lesson_number=7&song=Harbour+lights",
            cards[0]["link"].AsText);
    }

    /// <summary>
    /// Entries are separated by colons and the first is a heading. The weight is the last field, so
    /// "b,x,0.75" has 0.75, and the highest weight becomes 1. If all weights are zero there is
    /// nothing to scale by, and the result is empty.
    /// </summary>
    [Theory]
    [InlineData("head:a,0.25:b,x,0.75", "a:0.25 b:1")]
    [InlineData("head:a,0:b,0", "")]
    public void ScalesPopularityByTheMostPopularSong(string text, string bias) => Assert.Equal(
        bias, string.Join(' ', SongPopularity.Parse(text, 1).Select(static song => $"{song.Key}:{song.Value}")));

    /// <summary>
    /// An empty text, a repeated song or a weight that is not a number discards the whole table,
    /// including entries that are valid by themselves, and logs one line.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("head:a,1:a,2")]
    [InlineData("head:a,often")]
    public void IgnoresAndLogsInvalidPopularity(string text)
    {
        Assert.Empty(SongPopularity.Parse(text, 1));
        Assert.Single(Host.Log, static line => line.Text.Contains("Could not load song popularity bias"));
    }
}
