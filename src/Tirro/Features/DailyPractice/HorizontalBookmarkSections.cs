using Tirro.Learn;
using Tirro.Shell;
using Tirro.Songs;
using Tirro.UI;

namespace Tirro.DailyPractice;

/// <param name="Shuffle">How the order changes every day: "rotate" or "randomize".</param>
/// <param name="More">A link beside the headings.</param>
[GenerateJson("bookmarks")]
internal sealed partial record BookmarksItem(string Shuffle = "", LinkItem? More = null) : CardItem
{
    /// <summary>The items of each section's cards, by the section's name.</summary>
    public JsonNode Content { get; init; } = JsonNode.Missing;
}

/// <summary>A row of cards in sections. The headings above it scroll to them, and the visible section is
/// highlighted.</summary>
public sealed class HorizontalBookmarkSections : ContentItemRenderer
{
    public const float Height = BarHeight + BarMargin + RepeatLessonRenderer.Height + 12;

    private const float BarHeight = 36;
    private const float BarMargin = 6;
    private const float ScrollSeconds = 0.2f;

    private readonly SceneObject _bookmarks = new("Bookmarks")
    {
        Anchored.Top(BarHeight), new HorizontalGroup { Spacing = 18, Alignment = new(0, 0.5f) },
    };
    private readonly SceneObject _seeMore = LinkRenderer.BuildAt(Anchored.TopRight(0, 2, 44, LinkRenderer.Height));
    private readonly SceneObject _row = HorizontalListRenderer.Build(
        new ContentItemTemplate("lesson_again", RepeatLessonRenderer.Build, RepeatLessonRenderer.Width));
    private readonly CardListRenderer _cards;
    private readonly ScrollView _scrollRect;
    private readonly List<Section> _sections = [];

    /// <summary>The position to which the row was scrolled by a click on a heading.</summary>
    private float? _selectedOffset;
    private Tween? _scrolling;

    private HorizontalBookmarkSections()
    {
        _row.Add(Anchored.Inside(0, BarHeight + BarMargin, 0, 0));
        _cards = _row.GetBelow<CardListRenderer>(withInactive: true)
            ?? throw new InvalidOperationException("The row has no CardListRenderer.");
        _scrollRect = _row.GetBelow<ScrollView>(withInactive: true)
            ?? throw new InvalidOperationException("The row has no ScrollView.");
    }

    public string PassiveHeadingColorStyle { get; init; } = "text-tertiary";

    public string ActiveHeadingColorStyle { get; init; } = "text-primary";

    public string HeadingTextStyle { get; init; } = "Title 1";

    /// <summary>A heading, and the ids of the cards that belong to it.</summary>
    private readonly record struct Section(string Name, TextLabel Heading, IReadOnlyList<string> Cards);

    public static SceneObject Build()
    {
        HorizontalBookmarkSections card = new();
        return new("Sections") { Anchored.Top(Height), new Group(), card, card._bookmarks, card._seeMore, card._row };
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        BookmarksItem item = new(json);
        _sections.Clear();
        _selectedOffset = null;
        _bookmarks.DestroyChildren();
        List<JsonNode> cards = [];
        foreach (var (name, entries) in item.Content.Members)
        {
            var orderedEntries = Reorder(entries, item.Shuffle).Items;
            JsonNode[] sectionCards = [.. orderedEntries.Select((card, i) => WithId(card, $"{name}:{i}"))];
            cards.AddRange(sectionCards);
            var heading = BuildHeading(name, item.Content.Count > 1, context);
            _sections.Add(new(name, heading, [.. sectionCards.Select(static card => card["id"].AsText)]));
        }

        _seeMore.Active = item.More is not null;
        if (item.More is not null)
            _seeMore.Get<LinkRenderer>()?.Render(json["more"], context);
        _row.Get<HorizontalListRenderer>()?.Render(
            JsonNode.Object(("id", json["id"]), ("content", JsonNode.Array(cards))), context);
        OnScroll();
    }

    /// <summary>Scrolls to the first card of a section. Its heading is highlighted until the learner scrolls on, even
    /// if the row ends too early for that card to be the first in view.</summary>
    public void SelectCategory(string name)
    {
        var section = _sections.Find(section => section.Name == name);
        if (section.Cards is not [var first, ..] || _cards.FindCardPosition(first) is not { } position)
            return;
        _scrollRect.StopMoving();
        var content = _scrollRect.Content;
        var maxOffset = Math.Max(0, content.Width - _scrollRect.Viewport.Width);
        var offset = Math.Clamp(position - _cards.Padding.Left, 0, maxOffset);
        _selectedOffset = offset;
        _scrolling = content.TweenPosition(content.Position with { X = -offset }, ScrollSeconds);
        HighlightCategory(name);
    }

    public void HighlightCategory(string name)
    {
        foreach (var section in _sections)
        {
            section.Heading.Colour =
                Theme.Colour(section.Name == name ? ActiveHeadingColorStyle : PassiveHeadingColorStyle);
        }
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(_scrollRect.Moved, _ => OnScroll());
    }

    private static JsonNode Reorder(JsonNode cards, string order) => order switch
    {
        "randomize" => ShuffleContent.RandomizeByDay(cards),
        "rotate" => ShuffleContent.RotateByDay(cards),
        _ => cards,
    };

    /// <summary>Adds an id, by which the card is found in the row.</summary>
    private static JsonNode WithId(JsonNode card, string id) => card.Has("id") ? card : card.With("id", id);

    private TextLabel BuildHeading(string name, bool isOneOfMany, IContentRenderingContext context)
    {
        StringRenderer heading = new() { Text = Parts.Label("", HeadingTextStyle, vertical: VerticalAlignment.Middle) };
        _bookmarks.Add(new SceneObject(name)
        {
            heading, heading.Text, new Touchable(),
            new Button { Enabled = isOneOfMany, Clicked = { () => SelectCategory(name) } },
            new FocusRing { Radius = 8 },
        });
        heading.Render(name, context);
        return heading.Text;
    }

    /// <summary>Highlights the section of the first card that is visible by more than half, unless the row was scrolled
    /// by a click on a heading.</summary>
    private void OnScroll()
    {
        var leftEdge = -_scrollRect.Content.Position.X;
        if (_scrolling is { IsOver: false } || _selectedOffset == leftEdge)
            return;
        _selectedOffset = null;
        var section = _sections.FirstOrDefault(
            section => section.Cards.Any(card => _cards.FindCardCentre(card) >= leftEdge));
        if (section.Name is { } name)
            HighlightCategory(name);
    }
}
