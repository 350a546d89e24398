using Tirro.UI;

namespace Tirro.Browser;

/// <summary>The songs that the learner has rated, by their stars.</summary>
public sealed class SelfAssessmentSongsListRenderer : ContentItemRenderer
{
    public const float Height = 108 + HorizontalListRenderer.RoomBelow;

    private const float Gap = 12;
    private const float Radius = 16;

    private static readonly (int Stars, string Title)[] Groups =
        [(3, "Nailed it"), (2, "Getting there"), (1, "Still learning")];

    private SelfAssessmentSongsListRenderer() { }

    public static SceneObject Build() => new("Rated songs")
    {
        Place.Top(Height), new Group(), new SelfAssessmentSongsListRenderer(),
        new HorizontalGroup
        {
            Spacing = Gap, ForceExpand = (true, true), Padding = new(0, 0, 0, HorizontalListRenderer.RoomBelow),
        },
    };

    public override void Render(JsonNode item, IContentRenderingContext context) =>
        Object.Refill(Groups.Select(group => Card(
            group.Stars, group.Title,
            [.. item["by_stars"][$"{group.Stars}"].Items.Select(static song => song.AsText)])));

    /// <summary>Without songs it leads nowhere.</summary>
    private SceneObject Card(int stars, string title, IReadOnlyList<string> songs)
    {
        var hasSongs = songs.Count > 0;
        SceneObject card = new(title)
        {
            // All are equally wide.
            new LayoutElement { Preferred = Vector2.Zero },
            new RoundedImage
            {
                Radius = Radius, Colour = Looks.Colour(hasSongs ? "surface-white" : "surface-sunken"),
                Shadow = hasSongs ? Looks.Elevation("1") : null,
            },
            UI.Stars.Row(Place.Top(20, 18), stars, 20, 4, hasSongs ? "yellow/300" : "grey/400"),
            Line(title, "Title 3", 49, hasSongs ? "text-primary" : "text-tertiary"),
            Line(
                hasSongs ? PlaylistCardRenderer.Count(songs.Count) : "<i>No songs</i>", "Caption 1", 73,
                "text-secondary"),
        };
        if (!hasSongs)
            return card;
        card.Add(new Button { Clicked = { () => Open(title, songs) } });
        card.Add(new FocusRing { Radius = Radius });
        card.Add(new HoverShade { Radius = Radius });
        return card;
    }

    private void Open(string title, IReadOnlyList<string> songs)
    {
        Object.GetAbove<ScrollRecall>()?.SaveSecondaryPosition();
        RouterSingleton.PushUrl(PlayPageMacros.Link(title, songs));
    }

    private static SceneObject Line(string text, string style, float y, string colour) =>
        Parts.Text(text, style, Place.Top(22, y), colour, HorizontalAlignment.Center);
}
