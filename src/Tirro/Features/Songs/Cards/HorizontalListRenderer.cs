using Tirro.Shell;

namespace Tirro.Songs;

/// <param name="Shuffle">How the order changes every day: "rotate" or "randomize".</param>
/// <param name="ShuffleSkip">The number of cards that stay at the beginning.</param>
[GenerateJson("horizontal_list")]
internal sealed partial record HorizontalListItem(string Shuffle = "", int ShuffleSkip = 0) : CardItem
{
    /// <summary>The items of the cards.</summary>
    public JsonNode Content { get; init; } = JsonNode.Missing;
}

/// <summary>A row of cards that scrolls horizontally. "Length" means the width of a card here.</summary>
public sealed class HorizontalListRenderer : ContentItemRenderer, ISizeListener
{
    /// <summary>The space below the cards.</summary>
    public const float BottomPadding = 12;

    public const float Gap = 12;

    /// <summary>The gap between large cards.</summary>
    public const float LargeGap = 16;

    /// <summary>On a wide page two rows of songs may stand side by side. A row with space for more songs than this has
    /// the line for itself.</summary>
    private const int MaxSongsBesideRow = 4;

    /// <summary>The space around the cards for their shadows. With <see cref="MaskOutset"/> it is the margin of pages
    /// and sheets.</summary>
    private const float ShadowMargin = 16;

    private const float MaskOutset = 4;

    /// <summary>How many times wider than its minimum width a card may become.</summary>
    private const float MaxStretch = 3;

    /// <summary>The factor by which cards may exceed <see cref="MaxStretch"/>, if they fill the row then.</summary>
    private const float MaxStretchToFill = 1.25f;

    /// <summary>The minimum widths of cards that are stretched to fill the row, by their type.</summary>
    private static readonly Dictionary<string, float> MinWidthsByType = new()
    {
        ["genre"] = CategoryCardRenderer.Width, ["chord_collection"] = ChordCollectionRenderer.Width,
    };

    private readonly ShuffledContentBrowserRenderer _list;
    private (JsonNode Item, IContentRenderingContext Context)? _rendered;

    private readonly Mask _mask;

    private HorizontalListRenderer(ShuffledContentBrowserRenderer list, Mask mask)
    {
        _list = list;
        _mask = mask;
    }

    /// <summary>Builds a row.</summary>
    /// <param name="extraTemplates">Kinds of cards that it shows besides songs.</param>
    public static SceneObject Build(params ContentItemTemplate[] extraTemplates) =>
        Build(new("song", SmallSongCardRenderer.Build, SmallSongCardRenderer.Width), Gap, extraTemplates);

    public static SceneObject BuildLarge() =>
        Build(new("song", SmallSongCardRenderer.BuildLarge, SmallSongCardRenderer.LargeWidth), LargeGap);

    private static SceneObject Build(ContentItemTemplate song, float gap, params ContentItemTemplate[] extraTemplates)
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
                .. extraTemplates,
            ],
        };
        Mask mask = new() { Outset = MaskOutset };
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
        var isFirst = _rendered is null;
        _rendered = (item, context);
        (_list.CardLength, var maxCount) = FitCards(item);
        var cards = item["content"];
        _list.Render(
            cards.Count > maxCount ? item.With("content", cards.Items.Take(maxCount).ToJsonArray()) : item, context);
        if (!isFirst || _list.VirtualizeScrollRect is not { } view || item["id"].AsText is not { Length: > 0 } id
            || item[ContentColumnBrowserRenderer.EndsWithPageKey].AsBool)
        {
            return;
        }

        // Pages often build their rows again, which then stand where the learner has left them. A row that begins with
        // another card now, such as a new playlist, shows it.
        // A narrower window may have been scrolled further than this one can be.
        view.NormalisedPosition = Vector2.Clamp(ScrollPosition.GetPosition(GetKey()), Vector2.Zero, Vector2.One);
        _list.ViewDidScroll();
        SubscribeUntilDestroy(view.Moved, position => ScrollPosition.SetPosition(GetKey(), position));

        string GetKey() =>
            $"{Object.GetAbove<PageView>()?.Entry.Route}/{id}/{_rendered?.Item["content"][0]["id"].AsText}";
    }

    public void SizeChanged()
    {
        // A row on a wide page ends before the edge of the window, so its cards fade out there.
        var pageWidth = Object.GetAbove<PageView>()?.Rect.Width ?? 0;
        _mask.Softness = UI.PageFrame.GetSideMargin(pageWidth) > 0 ? new(ShadowMargin, 0) : Vector2.Zero;
        if (_rendered is var (item, context) && _list.CardLength != FitCards(item).Length)
            Render(item, context);
    }

    /// <summary>Finds the length of cards with which they fill the row, and how many are shown at most. A length of 0
    /// leaves the cards as they are.</summary>
    private (float Length, int MaxCount) FitCards(JsonNode item)
    {
        var kinds = item["content"].Items.Select(static card => card["type"].AsText).ToArray();
        if (kinds.Length == 0 || kinds.Distinct().Count() > 1)
            return (0, int.MaxValue);
        var isCategory = MinWidthsByType.TryGetValue(kinds[0], out var minLength);
        if (item[ContentColumnBrowserRenderer.EndsWithPageKey].AsBool)
        {
            minLength = isCategory ? minLength : SmallSongCardRenderer.Width;
            var capacity = Math.Max(1, (int)((Rect.Width + Gap) / (minLength + Gap)));
            // Rows of songs that may stand side by side get cards of the same length. In a row that has the line for
            // itself, a few cards are stretched to fill it.
            var visibleCount = isCategory || capacity > MaxSongsBesideRow ? Math.Min(capacity, kinds.Length) : capacity;
            return (GetFillingLength(visibleCount, minLength), capacity);
        }

        if (!isCategory)
            return (0, int.MaxValue);
        var length = GetFillingLength(kinds.Length, minLength);
        return (length > minLength ? length : 0, int.MaxValue);
    }

    /// <summary>Returns the length of cards that fill the row, up to a maximum.</summary>
    private float GetFillingLength(int cards, float minLength)
    {
        var length = (Rect.Width - Gap * (cards - 1)) / cards;
        return length < MaxStretchToFill * MaxStretch * minLength ? length : MaxStretch * minLength;
    }
}
