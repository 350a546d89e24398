/*
 * Builds one card for each star rating from the lists of song ids in the item, and links each card
 * with songs to a play page of them. Render replaces all cards and collects their title labels in
 * _titles; SizeChanged then gives these labels one common font size. It also runs when the size
 * changes, so it must cope with labels that don't exist yet.
 */
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

[GenerateJson("self_assessment_songs")]
internal sealed partial record RatedSongsItem() : CardItem
{
    /// <summary>The ids of songs, by the number of their stars.</summary>
    public JsonNode ByStars { get; init; } = JsonNode.Missing;
}

/// <summary>Shows how many songs the learner has rated with three, two and one star, as cards that open them.</summary>
public sealed class SelfAssessmentSongsListRenderer : ContentItemRenderer, ISizeListener
{
    public const float Height = 108 + HorizontalListRenderer.BottomPadding;

    private const float Gap = 12;
    private const float Radius = 16;
    private const string TitleStyle = "Title 3";

    /// <summary>The space on each side of a title.</summary>
    private const float Margin = 8;

    /// <summary>
    /// The order is that of the cards from left to right. The star number is also the key under
    /// which Render looks up the songs in ByStars, such as "3".
    /// </summary>
    private static readonly (int Stars, string Title)[] Groups =
        [(3, "Nailed it"), (2, "Getting there"), (1, "Still learning")];

    private readonly TextLabel[] _titles = new TextLabel[Groups.Length];

    private SelfAssessmentSongsListRenderer() { }

    public static SceneObject Build() => new("Rated songs")
    {
        Anchored.Top(Height), new Group(), new SelfAssessmentSongsListRenderer(),
        new HorizontalGroup
        {
            Spacing = Gap, ForceExpand = (true, true), Padding = new(0, 0, 0, HorizontalListRenderer.BottomPadding),
        },
    };

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        RatedSongsItem item = new(json);
        // BuildCard fills _titles while the sequence is gone through, so SizeChanged can measure
        // the new labels only after this call.
        Object.ReplaceChildren(Groups.Select((group, i) => BuildCard(
            group.Stars, group.Title,
            [.. item.ByStars[$"{group.Stars}"].Items.Select(static song => song.AsText)], out _titles[i])));
        SizeChanged();
    }

    /// <summary>Shrinks all titles alike if the longest doesn't fit.</summary>
    public void SizeChanged()
    {
        // Before the first Render the array holds only nulls, and there is nothing to measure.
        if (_titles is not [{ }, ..])
            return;
        var style = Theme.Text(TitleStyle);
        // Three cards share the width left by two gaps, less a margin on both sides of the title.
        // A width of 348 gives (348 - 24) / 3 - 16 = 92.
        var availableWidth = (Rect.Width - Gap * (Groups.Length - 1)) / Groups.Length - 2 * Margin;
        // Dividing by the current size cancels an earlier shrinking, so repeated calls don't make
        // the titles ever smaller. The result is the widest title's width at the full size of the
        // style. If it is 115 and 92 is available, all titles get 80% of that size; a factor above
        // 1 is cut to 1.
        var widest = _titles.Max(static title => title.PreferredWidth / title.Size) * style.Size;
        foreach (var title in _titles)
            title.Size = style.Size * Math.Min(1, availableWidth / widest);
    }

    /// <summary>Builds the card of a rating, which can't be opened if it has no songs.</summary>
    private SceneObject BuildCard(int stars, string title, IReadOnlyList<string> songs, out TextLabel titleLabel)
    {
        var hasSongs = songs.Count > 0;
        titleLabel = Parts.Label(
            title, TitleStyle, hasSongs ? "text-primary" : "text-tertiary", HorizontalAlignment.Center,
            VerticalAlignment.Middle);
        titleLabel.Wrap = false;
        SceneObject card = new(title)
        {
            // Without a preferred width, all of them get the same width.
            new LayoutElement { Preferred = Vector2.Zero },
            new RoundedImage
            {
                Radius = Radius, Colour = Theme.Colour(hasSongs ? "surface-white" : "surface-sunken"),
                Shadow = hasSongs ? Theme.Elevation("1") : null,
            },
            UI.Stars.Row(Anchored.Top(20, 18), stars, 20, 4, hasSongs ? "yellow/300" : "grey/400"),
            new SceneObject("Title") { Anchored.Top(22, 49), titleLabel },
            Parts.Text(
                hasSongs ? PlaylistCardRenderer.FormatSongCount(songs.Count)
                    : "<i>No songs</i>", "Caption 1", Anchored.Top(22, 73),
                "text-secondary", HorizontalAlignment.Center),
        };
        // Only cards with songs get the button and its focus and hover effects.
        if (!hasSongs)
            return card;
        card.Add(new Button { Clicked = { () => Open(title, songs) } });
        card.Add(new FocusRing { Radius = Radius });
        card.Add(new HoverShade { Radius = Radius });
        return card;
    }

    private void Open(string title, IReadOnlyList<string> songs)
    {
        // The position is saved before the new page is pushed. Without a ScrollRecall above, only
        // the link is opened.
        Object.GetAbove<ScrollRecall>()?.SaveSecondaryPosition();
        RouterSingleton.PushUrl(PlayPageMacros.BuildLink(title, songs));
    }
}
