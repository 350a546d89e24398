/*
 * Runs the whole card page, from a change of its model to the scroll position, texts and
 * background that result. The constructor builds the page and connects the browser mixin to
 * _model; Open then swaps in a document and steps the host until it is laid out. A document's
 * address tells the browser whether it is a new page or the same one again. ShowRow tests
 * horizontal rows separately, by building a fresh row on each call so that a scroll position can
 * only come from what was remembered.
 */
using Orvo.Remoting.Storage;
using Tirro.Shell;
using Tirro.Songs;

namespace Pages.Tests;

/// <summary>Scrolls a page with cards that are 130 high, in one or several columns.</summary>
public sealed class CardPageTests : StageTest
{
    private readonly Observable<IContentData> _model = new(new BrowserPageData());
    private readonly ContentBrowserMixin _browser;

    public CardPageTests()
    {
        LayoutManager.Initialize();
        Host.Stage.Scenes.Persistent.Add(new SceneObject("Last") { new EngineLast() });
        Show(CardList.Build(
            [new("card", CreateCard, 130, IsColumnItem: true), new("text", ContentTextRenderer.Build)], RectNode.Fill(),
            out _browser));
        _browser.Connect(_model, new Context());
    }

    /// <summary>
    /// Asked of the browser on each use instead of being kept in a field, so that it is the view
    /// the browser holds at that moment, also after the window was turned.
    /// </summary>
    private ScrollView View => _browser.ScrollToTopOnReload ?? throw new InvalidOperationException();

    private static SceneObject CreateCard() => new("Card") { new RectNode { SizeDelta = new(10, 130) }, new Card() };

    /// <summary>
    /// Cards have the ids "0" to count - 1. Two documents with the same address are versions of one
    /// page, whatever their number of cards. With scroll_to_top off, the browser may restore an
    /// earlier position.
    /// </summary>
    private static JsonNode Document(string address, int count) => JsonNode.Object(
        ("fetched_from", address), ("scroll_to_top", false), ("content", Enumerable.Range(0, count).Select(
            static i => JsonNode.Object(("type", "card"), ("id", $"{i}"))).ToJsonArray()));

    private void Open(JsonNode page)
    {
        _model.Swap(model => model.WithContent(page));
        Host.Step(3);
    }

    /// <summary>
    /// The fixed id "row" is what links one call to the next, since the row and its view are built
    /// anew each time. The row is shown before it is rendered, and the returned view belongs to the
    /// latest row.
    /// </summary>
    private ScrollView ShowRow(JsonNode item)
    {
        var row = HorizontalListRenderer.Build(new ContentItemTemplate("card", CreateCard, 130));
        row.Add(RectNode.Fill());
        Show(row);
        row.Get<HorizontalListRenderer>()!.Render(item.With("id", "row"), new Context());
        return row.GetBelow<ScrollView>()!;
    }

    /// <summary>
    /// One size is upright and the other lies on its side, so the position has to be restored in a
    /// single column as well as in several.
    /// </summary>
    [Theory]
    [InlineData(412, 892)]
    [InlineData(892, 412)]
    public void ReturningToAPageRestoresItsScrollPosition(int width, int height)
    {
        Host.Resize(width, height);
        Open(Document("path", 200));
        View.Content.Position = new(0, 5000);
        Host.Step();
        // Read back after a step, so the comparison uses the position the view really settled on.
        var position = View.Content.Position.Y;
        Open(Document("module", 8));
        Assert.Equal(0, View.Content.Position.Y);
        Open(Document("path", 200));
        Assert.Equal(position, View.Content.Position.Y, 0.1);
    }

    /// <summary>Such a row can be scrolled by the gap after its last card.</summary>
    [Fact]
    public void ARowThatEndsWithThePageBeginsInLineAgain()
    {
        // Without the flag a row keeps its position, as the next test shows; with it, a shift of
        // -12 is dropped.
        var row = Document("row", 9).With("ends_with_page", true);
        ShowRow(row).Content.Position = new(-12, 0);
        Host.Step();
        Assert.Equal(0, ShowRow(row).Content.Position.X, 0.1);
    }

    [Fact]
    public void ARowStaysWhereItWasScrolledUntilItHasANewFirstCard()
    {
        var row = Document("row", 9);
        ShowRow(row).Content.Position = new(-100, 0);
        Host.Step();
        Assert.Equal(-100, ShowRow(row).Content.Position.X, 0.1);
        // Reversing the cards puts "8" first instead of "0", which makes the old position
        // meaningless, so the row starts at 0.
        var changed = row.With("content", row["content"].Items.Reverse().ToJsonArray());
        Assert.Equal(0, ShowRow(changed).Content.Position.X, 0.1);
    }

    /// <summary>A narrower window can be scrolled further, before it is enlarged.</summary>
    [Fact]
    public void ARowThatWasScrolledTooFarBeginsAtItsEnd()
    {
        var row = Document("row", 9);
        ShowRow(row).Content.Position = new(-5000, 0);
        Host.Step();
        var view = ShowRow(row);
        // Positions are negative when a row is scrolled. The furthest valid one is the width of
        // the view less that of the content, and the remembered -5000 has to be limited to it.
        Assert.Equal(view.Viewport.Width - view.Content.Width, view.Content.Position.X, 0.1);
    }

    /// <summary>
    /// The event comes when the address changes: at the first page with no cards yet, and at
    /// "module" with the three old ones still there. The second "path" is the same page and raises
    /// nothing, so there are two counts from three documents.
    /// </summary>
    [Fact]
    public void ReportsANewPageBeforeTheOldCardsAreRemoved()
    {
        List<int> cards = [];
        _browser.OnWillRenderNewPage.AddListener(() => cards.Add(View.Content.Object.Children.Count));
        Open(Document("path", 2));
        Open(Document("path", 3));
        Open(Document("module", 1));
        Assert.Equal([0, 3], cards);
    }

    [Fact]
    public void TurningTheWindowKeepsTheCardInView()
    {
        Open(Document("path", 200));
        // A card and its gap take up 130 + 10 = 140, so this is 30 short of 100 such steps, at
        // 13970. The check below makes sure that "100" counts as the first visible card there.
        View.Content.Position = new(0, 100 * 140 - 30);
        Host.Step();
        Assert.Equal("100", _browser.ContentItemRenderer.FirstVisibleId);
        Host.Resize(892, 412);
        Host.Step(5);
        // The wide window uses another renderer, so the position cannot simply be carried over:
        // the same card lies at a different height in several columns.
        Assert.IsType<ContentColumnBrowserRenderer>(_browser.ContentItemRenderer);
        Assert.Contains(View.Content.Object.GetAllBelow<Card>(), static card => card.Object.Name == "100");
        // A card that is not found gives -1, which a page scrolled this far cannot match.
        Assert.Equal(
            _browser.ContentItemRenderer.FindCardPosition("100") ?? -1, View.Content.Position.Y, 0.1);
    }

    /// <summary>
    /// A tiny remainder of scrolling still counts as the top. Otherwise the page would be aligned
    /// to its first card after turning, as in the test above.
    /// </summary>
    [Fact]
    public void APageAtItsTopStaysThereWhenTheWindowIsTurned()
    {
        Open(Document("path", 200));
        View.Content.Position = new(0, 0.0001f);
        Host.Resize(892, 412);
        Host.Step(5);
        Assert.Equal(0, View.Content.Position.Y, 0.1);
    }

    [Fact]
    public void TextsGetTheirNewHeightWhenTheWindowIsResized()
    {
        var page = Document("path", 1);
        page["content"] = JsonNode.Array(
            JsonNode.Object(
                ("type", "text"), ("id", "words"), ("content", string.Join(' ', Enumerable.Repeat("ukulele", 40)))),
            page["content"][0]);
        Open(page);
        // The text wraps into more or fewer lines at each width, so its card has to be measured
        // again. The card below must begin 10 under the new lower edge of the text; both offsets
        // are negative, hence the subtraction.
        foreach (var width in new[] { 320, 600 })
        {
            Host.Resize(width, 892);
            Host.Step(3);
            Assert.Equal(Host.Find("Text").Rect.OffsetMin.Y - 10, Host.Find("0").Rect.OffsetMax.Y, 0.1);
        }
    }

    /// <summary>
    /// "version" is a lower bound and "version_until" an upper one, so a running version between
    /// the two 1.x values fits the rows. In the last row the condition is on a nested item: the
    /// outer card stays and its own content becomes empty.
    /// </summary>
    [Theory]
    [InlineData("""{ "version": "2.0" }""", false)]
    [InlineData("""{ "version": "1.0" }""", true)]
    [InlineData("""{ "version_until": "1.0" }""", false)]
    [InlineData("""{ "version_until": "1.9.9" }""", true)]
    [InlineData("""{ "locale": "DE" }""", false)]
    [InlineData("""{ "content": [{ "version": "2.0" }] }""", true)]
    public void HidesCardsForOtherVersionsAndCountries(string item, bool isShown)
    {
        // The empty object has no conditions and stays, so the count is 2 or 1. If the first item
        // is hidden, shown[0] is this object, whose missing content counts as 0.
        var page = JsonNode.Object(("content", JsonNode.Array(JsonNode.Parse(item), JsonNode.Object())));
        var shown = ContentConditions.ApplyContentFilters(page)["content"];
        Assert.Equal(isShown ? 2 : 1, shown.Count);
        Assert.Equal(0, shown[0]["content"].Count);
    }

    [Fact]
    public void ScrollsToTheSelectedCard()
    {
        var page = Document("path", 200);
        page["scroll_to_top"] = true;
        page["content"][50]["selected"] = true;
        Open(page);
        Host.Step(30);
        // Cards far from the view are not created, so finding "50" among 200 shows that the page
        // was scrolled to it.
        Assert.Contains(View.Content.Object.GetAllBelow<Card>(), static card => card.Object.Name == "50");
    }

    [Fact]
    public void ShowsTheBackgroundOfThePage()
    {
        // The address stays the same throughout, so the background has to follow each new version
        // of a page: first a colour, then a picture as large as the content, and finally none,
        // which removes the object.
        var page = Document("path", 2);
        page["background_color"] = "coral/100";
        Open(page);
        Assert.Equal(Theme.Colour("coral/100"), Host.Find("Background").Get<Image>()?.Colour);
        page = Document("path", 2);
        page["background"] = "sky.png";
        Open(page);
        var picture = Host.Find("Background").GetBelow<TileImage>();
        Assert.NotNull(picture?.Sprite);
        Assert.Equal(View.Content.Size, picture.Rect.Size);
        Open(Document("path", 3));
        Assert.Null(Host.Stage.Scenes.Find("Background"));
    }

    private sealed class Card : ContentItemRenderer
    {
        public override void Render(JsonNode item, IContentRenderingContext context) =>
            Object.Name = item["id"].AsText;
    }

    private sealed class Context : IContentRenderingContext
    {
        public IAssetProvider Assets { get; } = new Pictures();

        public bool Animated { get; set; }
    }

    private sealed class Pictures : AssetProviderObject
    {
        public override IAssetProvider Provider => throw new InvalidOperationException();

        /// <summary>
        /// Each path gives a small picture that is ready at once, so no test has to wait for a
        /// download.
        /// </summary>
        public override Promise<Sprite> Sprite(string path) => Promise<Sprite>.Resolved(new(new Texture(2, 2)));
    }
}
