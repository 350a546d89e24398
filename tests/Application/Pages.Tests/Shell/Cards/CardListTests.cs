/*
 * Checks how the card list renderers place, create, reuse, fade and focus cards, and also covers a
 * wrapping chip layout and the daily rotation of content. A typical test builds a page with
 * PageOf, adds a one-column or multi-column renderer to the shared scroll view and calls Render
 * with the shared context. The renderer puts cards below _content, each Card names its object
 * after its item id, and ShownCards reads the names and positions back. Tests scroll by setting
 * the position of _content, then call Host.Step so that the list can react.
 */
using Tirro.Shell;
using Tirro.UI;

namespace Pages.Tests;

/// <summary>Lists with cards of given heights, in a view of 300 × 400.</summary>
public sealed class CardListTests : StageTest
{
    private readonly SceneObject _content = new("Cards") { Anchored.Top(0) };
    private readonly ScrollView _view;
    private readonly Context _context = new();
    /// <summary>
    /// Counts the calls of CreateCard, which tells a newly made card from a reused one.
    /// </summary>
    private int _created;

    public CardListTests()
    {
        _view = new() { Content = _content.Rect };
        Show([new("View") { At(0, 0, 300, 400), _view, _content }]);
    }

    /// <summary>
    /// "known" states its height, while "measured" leaves it out, so the list has to take the 100
    /// from the card's own rect. The two types with FillsRow have different heights, which shows
    /// how a mixed row is sized.
    /// </summary>
    private ContentItemTemplate[] Templates =>
    [
        new("known", CreateCard, 100, IsColumnItem: true), new("measured", CreateCard),
        new("wide", () => CreateCard(), 50),
        new("low", () => CreateCard(), 60, IsColumnItem: true) { FillsRow = true },
        new("high", () => CreateCard(), 90, IsColumnItem: true) { FillsRow = true },
    ];

    /// <summary>
    /// Lists the active cards in child order as name@distance from the top of the content. Offsets
    /// below the top are negative, so an OffsetMax.Y of -126 reads as 126. Inactive cards are left
    /// out, although they may still be children.
    /// </summary>
    private string ShownCards => string.Join(' ', _content.Children.Where(static card => card.Active)
        .Select(static card => $"{card.Name}@{MathF.Abs(MathF.Round(card.Rect.OffsetMax.Y))}"));

    private SceneObject CreateCard()
    {
        _created++;
        return new("Card") { new RectNode { SizeDelta = new(10, 100) }, new Group(), new Card() };
    }

    private T Add<T>(T list) where T : CardListRenderer
    {
        _view.Object.Add(list);
        return list;
    }

    /// <summary>
    /// With no overdraw, the number of cards made depends on the height of the view, which the
    /// counts of created cards rely on. The side padding leaves 300 - 5 - 5 = 290 for a card, and
    /// the top padding puts the first one at 16.
    /// </summary>
    private ContentBrowserRenderer CreateList() => Add(new ContentBrowserRenderer
    {
        Content = _content, VirtualizeScrollRect = _view, Templates = Templates, Spacing = 10,
        Padding = new(5, 16, 5, 8), VirtualizeOverdrawBefore = 0, VirtualizeOverdrawAfter = 0,
    });

    /// <summary>
    /// An overdraw of 1000 is more than the height of the short pages used with columns, so cards
    /// below the 400 of the view exist as well and can be checked without scrolling.
    /// </summary>
    private ContentColumnBrowserRenderer CreateColumns(int columns) => Add(new ContentColumnBrowserRenderer
    {
        Content = _content, VirtualizeScrollRect = _view, Templates = Templates, Columns = columns,
        Spacing = new(0, 10), VirtualizeOverdrawBefore = 1000, VirtualizeOverdrawAfter = 1000,
    });

    private static JsonNode PageOf(string type, params IEnumerable<string> ids) => JsonNode.Object(("content",
        JsonNode.Array(ids.Select(id => JsonNode.Object(("type", type), ("id", id))))));

    /// <summary>
    /// Both types must give the same result, whether the height is stated or measured: the second
    /// card begins at 16 + 100 + 10 = 126.
    /// </summary>
    [Theory]
    [InlineData("known")]
    [InlineData("measured")]
    public void PlacesCardsBelowEachOther(string type)
    {
        CreateList().Render(PageOf(type, "a", "b"), _context);
        Assert.Equal("a@16 b@126", ShownCards);
        Assert.Equal((290, 260), (_content.Children[0].Rect.Width, _content.Rect.Height));
    }

    [Fact]
    public void CreatesAndReusesCardsAsTheyComeIntoView()
    {
        CreateList().Render(PageOf("known", Enumerable.Range(0, 1000).Select(static i => $"{i}")), _context);
        // Cards begin at 16, 126, 236 and 346; the next would begin at 456, below the view of 400.
        Assert.Equal(4, _created);
        for (var i = 0; i < 2; i++)
        {
            // The view now covers 1100 to 1500. Card 8 ends at 996 and card 9 at 1106, so the list
            // also keeps one card before the first visible one.
            _content.Rect.Position = new(0, 1100);
            Host.Step();
            Assert.Equal("8@896 9@1006 10@1116 11@1226 12@1336 13@1446", ShownCards);
            _content.Rect.Position = Vector2.Zero;
            Host.Step();
            Assert.Equal("0@16 1@126 2@236 3@346", ShownCards);
        }

        // Four cards for the first view and six after the first jump. Going back and repeating the
        // round makes no more, so hidden cards are used again.
        Assert.Equal(10, _created);
    }

    [Fact]
    public void CardsKeepTheirObjectsWhenTheyMove()
    {
        var list = CreateList();
        list.Render(PageOf("known", "a", "b"), _context);
        var card = _content.Children[0];
        _context.Animated = true;
        list.Render(PageOf("known", "new", "a"), _context);
        // The move is animated, so right after Render the card is still at its old place.
        Assert.Equal(-16, card.Rect.OffsetMax.Y);
        // For a while there are three children, because "b" stays until it has faded out.
        Host.StepUntil(() => _content.Children.Count == 2);
        for (var i = 0; i < 100; i++)
            Host.Step();
        Assert.Equal((-126f, 1f), (card.Rect.OffsetMax.Y, card.Rect.Scale.Y));
        Assert.Equal(1, _content.Children.Single(static other => other.Name == "new").Get<Group>()?.Alpha);
        // The id is the same but the type is not, so the old object cannot be kept for the new
        // card.
        list.Render(PageOf("wide", "a"), _context);
        Host.StepUntil(() => !card.Exists);
        // A missing page counts as an empty one and clears the list at once, even though Animated
        // is still set.
        list.Render(JsonNode.Missing, _context);
        Assert.Empty(_content.Children);
    }

    /// <summary>Wide pages make their cards again in each render, and the lists inside them too.</summary>
    [Theory]
    [InlineData(false, 0)]
    [InlineData(true, 1)]
    public void OnlyAListInsideACardAppearsWithoutFading(bool isInsideCard, float alpha)
    {
        // A content renderer on the page makes the list count as nested. Its cards then have an
        // alpha of 1 at once, where a list of its own starts them at 0.
        if (isInsideCard)
            Page.Add(new Card());
        _context.Animated = true;
        CreateList().Render(PageOf("known", "a"), _context);
        Assert.Equal(alpha, _content.Children[0].Get<Group>()?.Alpha);
    }

    /// <summary>
    /// "a" is rendered again before any step, while its removal is still under way. The removal
    /// must not go on to take the card away or leave it out of place.
    /// </summary>
    [Fact]
    public void ACardAddedAgainWhileItFadesKeepsItsPosition()
    {
        var list = CreateList();
        list.Render(PageOf("known", "a", "b"), _context);
        _context.Animated = true;
        list.Render(PageOf("known", "b"), _context);
        list.Render(PageOf("known", "a", "b"), _context);
        Host.Step(100);
        Assert.Equal("a@16 b@126", ShownCards);
    }

    [Fact]
    public void ACardThatFailsDoesNotAffectTheOthers()
    {
        CreateList().Render(PageOf("measured", "a", "broken", "b"), _context);
        // The failing card throws before it gets its name, so it is still called "Card" and the
        // filter on 'C' drops it. "b" follows "a" directly at 126, so the failed card takes up no
        // room.
        Assert.Equal("a@16 b@126", string.Join(' ', ShownCards.Split(' ').Where(static card => card[0] != 'C')));
        Assert.Contains(Host.Log, static line => line.Text.StartsWith("Error while rendering"));
    }

    [Fact]
    public void ATemplateOfThePageAppliesToAllItems()
    {
        // No template is called "unknown"; the card appears only because the page's own template
        // overrides the type and height of its items.
        var page = PageOf("unknown", "a");
        page["template"] = JsonNode.Object(("type", "known"), ("height", 30));
        CreateList().Render(page, _context);
        Assert.Equal(("a@16", 30), (ShownCards, _content.Children[0].Rect.Height));
    }

    /// <summary>
    /// Two columns of 150 hold the cards of 100. The wide item starts a row of its own at 220,
    /// although there is room beside "3", and the next card follows at 220 + 50 + 10 = 280.
    /// </summary>
    [Fact]
    public void ColumnsAreFilledRowByRow()
    {
        var page = PageOf("known", "1", "2", "3");
        page["content"].Add(JsonNode.Object(("type", "wide"), ("id", "all"), ("height", 50)));
        // The same item twice on a page must give two cards, so an id need not be unique.
        page["content"].Add(page["content"][0]);
        CreateColumns(2).Render(page, _context);
        Assert.Equal("1@0 2@0 3@110 all@220 1@280", ShownCards);
        Assert.Equal([150f, 150f, 150f, 300f, 150f], _content.Children.Select(static card => card.Rect.Width));
        // The last card ends at 280 + 100 = 380, and one more spacing of 10 follows it.
        Assert.Equal(390, _content.Rect.Height);
    }

    [Fact]
    public void AnItemOfAnUnknownTypeIsSkipped()
    {
        var page = PageOf("known", "1", "2");
        page["content"] = JsonNode.Array(
            [page["content"][0], JsonNode.Object(("type", "newer"), ("id", "x")), page["content"][1]]);
        CreateColumns(2).Render(page, _context);
        // "2" moves up beside "1": the skipped item leaves no empty cell.
        Assert.Equal("1@0 2@0", ShownCards);
        Assert.Contains(Host.Log, static line => line.Text.Contains("\"newer\", such as \"x\""));
    }

    /// <summary>
    /// Four cards in three columns would leave one alone in the second row, so they are laid out
    /// two by two, each 150 wide. The second row takes the height of its tallest card, which
    /// stretches "3" from 60 to 90.
    /// </summary>
    [Fact]
    public void AFewCardsFillTheirRow()
    {
        var page = PageOf("low", "1", "2", "3");
        page["content"].Add(JsonNode.Object(("type", "high"), ("id", "4")));
        CreateColumns(3).Render(page, _context);
        Assert.Equal("1@0 2@0 3@70 4@70", ShownCards);
        Assert.Equal(
            [new(150, 60), new(150, 60), new(150, 90), new Vector2(150, 90)],
            _content.Children.Select(static card => card.Rect.Size));
    }

    /// <summary>Three cards need only three columns, so the cards below the heading use three as well.</summary>
    [Theory]
    [InlineData("low", 100)]
    [InlineData("known", 75)]
    public void CardsBelowAHeadingKeepTheColumnsAboveIt(string type, float width)
    {
        // "low" cards fill their row, so three of them share 300 as 100 each. "known" cards keep
        // to the four columns, 75 each, and leave the last one empty.
        var page = PageOf(type, "1", "2", "3");
        page["content"].Add(JsonNode.Object(("type", "wide"), ("id", "heading")));
        foreach (var id in new[] { "4", "5" })
            page["content"].Add(JsonNode.Object(("type", type), ("id", id)));
        CreateColumns(4).Render(page, _context);
        Assert.Equal(
            [width, width, width, 300, width, width],
            _content.Children.Select(static card => MathF.Round(card.Rect.Width)));
    }

    /// <summary>
    /// Neighbouring sections form pairs, even with three columns: "a" beside "b", then "c" beside
    /// "d". The second pair waits for the longer section of the first, so it begins at 170 + 50 +
    /// 10 = 230. A gap of 32 between the two leaves 134 for each.
    /// </summary>
    [Fact]
    public void PlacesSectionsSideBySide()
    {
        (string Id, string Section)[] items = [("1", "a"), ("2", "a"), ("3", "b"), ("4", "c"), ("5", "d")];
        var page = PageOf("known", "above");
        foreach (var (id, section) in items)
            page["content"].Add(JsonNode.Object(("type", "wide"), ("id", id), ("section", section)));
        CreateColumns(3).Render(page, _context);
        Assert.Equal("above@0 1@110 3@110 2@170 4@230 5@230", ShownCards);
        Assert.All(_content.Children.Skip(1), static card => Assert.Equal((300 - 32) / 2, card.Rect.Width));
    }

    [Fact]
    public void KeepsFewCardsOutOfView()
    {
        var list = CreateList();
        list.Render(PageOf("known", Enumerable.Range(0, 200).Select(static i => $"{i}")), _context);
        // Goes through the whole height in steps smaller than a card and its spacing, 110, so no
        // card is jumped over. The bound on children, hidden ones included, keeps a long page from
        // piling up objects.
        for (var y = 0; y < 200 * 110; y += 100)
        {
            _content.Rect.Position = new(0, y);
            Host.Step();
            Assert.InRange(_content.Children.Count, 1, 32);
        }

        _content.Rect.Position = Vector2.Zero;
        Host.Step();
        Assert.Equal("0@16 1@126 2@236 3@346", ShownCards);
        // "150" was shown long ago and "0" is in view now; both must end up in the new order.
        list.Render(PageOf("known", "150", "0"), _context);
        Host.Step();
        Assert.Equal("150@16 0@126", ShownCards);
    }

    [Fact]
    public void TabWrapsFromTheLastCardToTheFirst()
    {
        var list = Add(new ContentBrowserRenderer
        {
            Content = _content, VirtualizeScrollRect = _view, Spacing = 10,
            Templates =
            [
                new("text", () => CreateCard(), 50), new(
                    "button", () => CreateCard().With(new Button()).With(new Touchable()), 100),
            ],
        });
        // The first and last items are plain text, so the cards that can take the focus are 1 to
        // 18. Shift+Tab has to reach 18 and the following Tab has to go round to 1, although the
        // list does not keep cards for the whole page.
        list.Render(JsonNode.Object(("content", JsonNode.Array(Enumerable.Range(0, 20).Select(static i =>
            JsonNode.Object(("type", i is 0 or 19 ? "text" : "button"), ("id", $"{i}")))))), _context);
        Host.Step();
        _view.NormalisedPosition = Vector2.Zero;
        Host.Step();
        List<string?> focusedIds = [];
        foreach (var modifiers in new[] { KeyModifiers.Shift, KeyModifiers.None })
        {
            Host.PressKey(Key.Tab, modifiers);
            Host.Step();
            focusedIds.Add(list.FindItemId(((Component)Host.Stage.Keys.Focused!).Object));
        }

        Assert.Equal(["18", "1"], focusedIds);
        // The list hides the focused card, so the focus moves to a visible one.
        Host.PressKey(Key.End);
        Host.Step(60);
        Host.PressKey(Key.Tab);
        Assert.InRange(int.Parse(list.FindItemId(((Component)Host.Stage.Keys.Focused!).Object)!), 14, 17);
    }

    /// <summary>
    /// Two chips of 40 with a gap of 8 take up 88 of the 100, so the third wraps. Both chips in the
    /// first row get the height of the taller one, 30; the second row begins at 30 + 5 = 35 and
    /// ends at 55.
    /// </summary>
    [Fact]
    public void ChildrenOfDifferentWidthsWrap()
    {
        SceneObject chips = new("Chips") { At(0, 0, 100, 10), new DynamicVariableGridLayout { SpacingY = 5 } };
        foreach (var (width, height) in new[] { (40, 20), (40, 30), (40, 20) })
            chips.Add(new SceneObject("Chip") { new RectNode(), new LayoutElement { Preferred = new(width, height) } });
        Page.Add(chips);
        Host.Step(2);
        Assert.Equal(
            [(0, 0, 30), (48, 0, 30), (0, -35, 20)],
            chips.Children.Select(static chip =>
                ((int)chip.Rect.OffsetMin.X, (int)chip.Rect.OffsetMax.Y, (int)chip.Rect.Height)));
        Assert.Equal(55, chips.Rect.Height);
    }

    /// <summary>
    /// Day 7 moves five cards on by two, so "3" comes first. With two skipped, "1" and "2" stay in
    /// front and the others turn among themselves: day 4 leaves them in order and day 6 begins them
    /// with "4".
    /// </summary>
    [Theory]
    [InlineData(7, 0, "3 4 5 1 2")]
    [InlineData(4, 2, "1 2 3 4 5")]
    [InlineData(6, 2, "1 2 4 5 3")]
    public void StartsWithAnotherCardEachDay(int day, int skipped, string order)
    {
        var content = PageOf("known", "1", "2", "3", "4", "5")["content"];
        Assert.Equal(order, string.Join(' ', ShuffleContent.RotateByDay(content, skipped, day).Items
            .Select(static item => item["id"].AsText)));
    }

    private sealed class Card : ContentItemRenderer
    {
        public override void Render(JsonNode item, IContentRenderingContext context)
        {
            // Throws before the name is set, so a failed card can be told by its unchanged name.
            if (item["id"].AsText == "broken")
                throw new FormatException();
            Object.Name = item["id"].AsText;
        }
    }

    private sealed class Context : IContentRenderingContext
    {
        /// <summary>
        /// The cards here have no pictures, so a request for assets is an error.
        /// </summary>
        public Orvo.Remoting.Storage.IAssetProvider Assets => throw new InvalidOperationException();

        public bool Animated { get; set; }
    }
}
