/*
 * Runs song searches through TirroSongSearchDynamicContent and checks both the page JSON and the
 * cards rendered from it. LoadPage turns an address into a page whose content holds the filters at
 * index 0, the header at 1, and song cards or an empty-search message from 2 on. Some tests pass
 * such JSON, or a hand-made node, to a card renderer with a TestContext and look for the resulting
 * text or picture. The songs and the host that steps time come from the base class, which the
 * constructor opens before a test body runs.
 */
using Orvo.Core.Extensions.Promise;
using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Songs;

namespace Pages.Tests;

public sealed class SongPageTests : ApplicationTest
{
    private readonly TirroSongSearchDynamicContent _pages = new()
    {
        StaticAssets = new OfflineAssetProviderObject { Name = "none", UriPrefix = "https://nothing.example/" },
    };

    public SongPageTests() => Open();

    /// <summary>
    /// Blocks until the page's promise has settled, so tests can read the JSON as a plain value.
    /// </summary>
    private JsonNode LoadPage(string url) => Wait(_pages.Json(url).GetTask());

    /// <summary>
    /// Keeps only the song cards, skipping the filters and header, and cuts each title at the dash:
    /// "When the Saints – Parade by the Harbour" becomes "When the Saints".
    /// </summary>
    private static string TitlesOf(JsonNode page) => string.Join(", ", page["content"].Items
        .Where(static item => item["type"].AsText == "song").Select(static card => card["title"].AsText.Split(" – ")[0]));

    [Fact]
    public void ASearchGivesAPageOfCards()
    {
        // The three conditions together leave one song. The chord and the tag each become a filter
        // entry, the tag with type "genre", and the tag also serves as the page's title.
        var page = LoadPage("?q=harbour&chord=G&tag=march")["content"];
        Assert.Equal(
            """[{"type":"browser_filters","id":"browser_filters","content":["""
            + """{"value":"G","type":"chord"},{"value":"march","type":"genre"}]},"""
            + """{"type":"browser_header","id":"browser_header","title":"march","songCount":"1 song"}]""",
            JsonNode.Array(page[0], page[1]).ToJson());
        var card = page[2];
        Assert.Equal(
            ("song", "When the Saints – Parade by the Harbour", "The Tall Pines", "/karaoke/103/player/",
                "WHEN THE SAINTS – PARADE BY THE HARBOUR"),
            (card["type"].AsText, card["title"].AsText, card["subtitle"].AsText, card["link"].AsText,
                card["lexical"].AsText));
        Assert.Equal("G", card["chords"].Members[0].Key);
        Assert.Equal(3, page.Count);
    }

    [Fact]
    public void AnEmptySearchShowsAMessage()
    {
        var page = LoadPage("?q=zzz")["content"];
        Assert.Equal(("Search Results", "0 songs"), (page[1]["title"].AsText, page[1]["songCount"].AsText));
        Assert.StartsWith("No songs found for 'zzz'", page[2]["content"].AsText);
    }

    [Fact]
    public void AnEmptySearchQuotesTheWholePhrase()
    {
        var card = EmptySearchRenderer.Build();
        // The escaped %3B must reach the message as a semicolon and the plus as a space; a phrase
        // cut at the semicolon would read only 'zzz'.
        card.Get<EmptySearchRenderer>()!.Render(LoadPage("?q=zzz%3B+zz")["content"][2], new TestContext());
        Assert.NotNull(card.Find("No songs found for 'zzz; zz'"));
    }

    /// <summary>Genres are given by their tag, or by the last word of their address.</summary>
    [Theory]
    [InlineData("tag", "march")]
    [InlineData("link", "play/March?m=minimized")]
    public void AGenreCountsItsSongs(string key, string value)
    {
        // The returned page is not used; the songs are loaded here before the card that counts
        // them is rendered. In the link case the name comes from "March", without its query and
        // whatever its case.
        LoadPage("?tag=march");
        var card = CategoryCardRenderer.Build();
        card.Get<CategoryCardRenderer>()!.Render(
            JsonNode.Object((key, value), ("icon", "star"), ("gradient", "songs gradient")), new TestContext());
        Assert.NotNull(card.Find("Body/1 song"));
    }

    [Fact]
    public void AGenreShowsItsPicture()
    {
        var card = CategoryCardRenderer.Build();
        card.Get<CategoryCardRenderer>()!.Render(
            JsonNode.Object(("tag", "march"), ("image", "march.png"), ("title", "Marches")), new TestContext
            {
                Assets = new OfflineAssetProviderObject
                {
                    Name = "pictures", UriPrefix = "https://nothing.example/",
                    EmbeddedImageAssets = [new("march.png", new(new Texture(4, 4)))],
                },
            });
        // The sprite may arrive some steps after Render returns, and the image may still be
        // inactive then, so the test steps until it is set.
        Host.StepUntil(() => card.GetBelow<TileImage>(withInactive: true)?.Sprite is not null);
    }

    [Fact]
    public void SortsSongs()
    {
        // The titles are in alphabetical order. Only "True" with a capital reverses them; "true"
        // leaves the order as it was.
        const string Titles = "Amazing Grace, Skip to My Lou, When the Saints";
        Assert.Equal(Titles, TitlesOf(LoadPage("?sort=song")));
        Assert.Equal(Titles, TitlesOf(LoadPage("?sort=song&sortReverse=true")));
        Assert.Equal(
            string.Join(", ", Titles.Split(", ").Reverse()), TitlesOf(LoadPage("?sort=song&sortReverse=True")));
        // Song 103 is last by title, so finding it first shows that the favourite moved it.
        CoreModelLocator.CoreModel.CursorMySongs().CursorFavourites().Swap(
            static songs => songs.Assoc("103", DateTime.UnixEpoch));
        Host.Step();
        Assert.StartsWith("When", TitlesOf(LoadPage("?sort=favorite")));
    }

    /// <summary>
    /// A path ending in .json counts as a file unless its query has a tag or m=minimized; m=hidden
    /// does not change that. An empty path or a plain name such as "Rock" is a search.
    /// </summary>
    [Theory]
    [InlineData("learn/one.json", false)]
    [InlineData("learn/one.json?m=hidden", false)]
    [InlineData("learn/one.json?m=minimized", true)]
    [InlineData("learn/one.json?tag=rock", true)]
    [InlineData("", true)]
    [InlineData("Rock", true)]
    public void TellsASearchFromAFile(string address, bool isSearch)
    {
        var url = Url.Parse(address);
        Assert.Equal(isSearch, TirroSongSearchDynamicContent.HasDynamicContent(url.Path, url.Query));
    }

    private sealed class TestContext : IContentRenderingContext
    {
        /// <summary>
        /// Reading this without setting it throws, so a test that leaves it out also shows that its
        /// card asks for no assets.
        /// </summary>
        public IAssetProvider Assets
        {
            get => field ?? throw new InvalidOperationException("These cards load nothing.");
            init;
        }

        public bool Animated { get; set; }
    }
}
