namespace Tirro.Browser;

/// <summary>A row of cards that scrolls to the right.</summary>
public sealed class HorizontalListRenderer : ContentItemRenderer, ISizeChanged
{
    /// <summary>Between the cards and what comes below the row.</summary>
    public const float BottomPadding = 12;

    /// <summary>Between cards of the larger size.</summary>
    public const float LargeGap = 16;

    private const float Gap = 12;

    /// <summary>No more songs than these have room in a part of a wide page.</summary>
    private const int MaxBeside = 4;

    /// <summary>Around the cards, for their shadows.</summary>
    private const float ShadowMargin = 20;

    /// <summary>So many times its own width a card may take.</summary>
    private const float MaxStretch = 3;

    private const float NearlyFilling = 1.25f;

    /// <summary>Rows of these end where the page does, unless there are very few cards.</summary>
    private static readonly Dictionary<string, float> Categories = new()
    {
        ["genre"] = CategoryCardRenderer.Width, ["chord_collection"] = ChordCollectionRenderer.Width,
    };

    private readonly ShuffledContentBrowserRenderer _list;
    private (JsonNode Item, IContentRenderingContext Context)? _shown;

    private readonly Mask _mask;

    private HorizontalListRenderer(ShuffledContentBrowserRenderer list, Mask mask)
    {
        _list = list;
        _mask = mask;
    }

    /// <param name="furtherCards">Kinds of cards that it shows besides those of songs.</param>
    public static SceneObject Build(params ContentItemTemplate[] furtherCards) =>
        Build(new("song", SmallSongCardRenderer.Build, SmallSongCardRenderer.Width), Gap, furtherCards);

    public static SceneObject BuildLarge() =>
        Build(new("song", SmallSongCardRenderer.BuildLarge, SmallSongCardRenderer.LargeWidth), LargeGap);

    private static SceneObject Build(ContentItemTemplate song, float gap, params ContentItemTemplate[] furtherCards)
    {
        RectNode content = new() { AnchorMin = Vector2.Zero, AnchorMax = new(0, 1), Pivot = new(0, 0.5f) };
        SceneObject cards = new("Cards") { content };
        ScrollView view = new() { Content = content, Horizontal = true, Vertical = false };
        ShuffledContentBrowserRenderer list = new()
        {
            Content = cards, VirtualizeScrollRect = view, Layout = ContentLayout.Horizontal, Spacing = gap,
            Padding = new(ShadowMargin, 0, 0, BottomPadding),
            Templates =
            [
                song,
                new("genre", CategoryCardRenderer.Build, CategoryCardRenderer.Width),
                new("chord_collection", ChordCollectionRenderer.Build, ChordCollectionRenderer.Width),
                .. furtherCards,
            ],
        };
        Mask mask = new() { Outset = 4 };
        return new("Row")
        {
            new Group(), new HorizontalListRenderer(list, mask),
            new SceneObject("View")
            {
                UI.Anchored.Inside(-ShadowMargin, 0, -ShadowMargin, 0), mask, view, list, new FocusRow(), cards,
            },
        };
    }

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        _shown = (item, context);
        (_list.CardLength, var most) = LengthFor(item);
        var cards = item["content"];
        _list.Render(cards.Count > most ? item.With("content", cards.Items.Take(most).ToJsonArray()) : item, context);
    }

    public void SizeChanged()
    {
        // A narrow row is cut by the edge of the window, a wide one ends before it.
        _mask.Softness = UI.PageFrame.HasSideMargin(Rect.Width) ? new(ShadowMargin, 0) : Vector2.Zero;
        if (_shown is var (item, context) && _list.CardLength != LengthFor(item).Length)
            Render(item, context);
    }

    /// <summary>So that they fill the row, and how many of them; a length of 0 leaves them their own.</summary>
    private (float Length, int Most) LengthFor(JsonNode item)
    {
        var kinds = item["content"].Items.Select(static card => card["type"].AsText).ToArray();
        if (kinds.Length == 0 || kinds.Distinct().Count() > 1)
            return (0, int.MaxValue);
        var isCategory = Categories.TryGetValue(kinds[0], out var least);
        if (item[ContentColumnBrowserRenderer.EndsWithPageKey].AsBool)
        {
            least = isCategory ? least : SmallSongCardRenderer.Width;
            var room = Math.Max(1, (int)((Rect.Width + Gap) / (least + Gap)));
            // Songs are equally large in rows beside each other, and a few that have a whole line fill it.
            return (LengthOf(isCategory || room > MaxBeside ? Math.Min(room, kinds.Length) : room, least), room);
        }

        return (isCategory && LengthOf(kinds.Length, least) is var length && length > least ? length : 0, int.MaxValue);
    }

    /// <summary>A row that nearly fills the page does so.</summary>
    private float LengthOf(int cards, float least)
    {
        var filling = (Rect.Width - Gap * (cards - 1)) / cards;
        return filling < NearlyFilling * MaxStretch * least ? filling : MaxStretch * least;
    }
}
