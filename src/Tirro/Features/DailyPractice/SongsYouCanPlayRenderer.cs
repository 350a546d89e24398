/*
 * Shows a card whose words and target come from JSON. Build creates the scene objects once, with
 * the labels still empty. Render then fills the labels and stores the link that a click opens, and
 * can run again on the same objects.
 */
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.DailyPractice;

[GenerateJson("songs_you_can_play")]
internal sealed partial record SongsYouCanPlayItem(
    string Title = "", string Subtitle = "", string Link = "", bool External = false) : CardItem;

/// <summary>A card that leads to the songs for which the learner knows all chords.</summary>
public sealed class SongsYouCanPlayRenderer : ContentItemRenderer
{
    public const float Height = 88;

    private readonly TextLabel _title = Parts.Label("", "Title 1", "white/default");
    private readonly TextLabel _subtitle = Parts.Label("", "Caption 1", "white/default");
    private string _link = "";
    private bool _isExternal;

    /// <summary>
    /// Private, so that a card comes from Build, which puts its labels into the scene.
    /// </summary>
    private SongsYouCanPlayRenderer() { }

    public static SceneObject Build()
    {
        SongsYouCanPlayRenderer card = new();
        // The words start at 76, clear of the icon that spans 20 to 56, and stop 44 before the
        // right edge, clear of the arrow at 14 to 34.
        return new("Songs you can play")
        {
            Anchored.Top(Height), new Group(), card,
            new RoundedImage
            {
                Radius = Cards.Radius, Gradient = Theme.Gradient("songs gradient"), Shadow = Theme.Elevation("1"),
            },
            new Button { Clicked = { card.SelectAll } }, new FocusRing { Radius = Cards.Radius },
            new HoverShade { Radius = Cards.Radius },
            Parts.Icon("songs", Anchored.Left(20, 36, 36), "white/default"),
            new SceneObject("Words")
            {
                Anchored.Inside(76, 6, 44, 6),
                new VerticalGroup { Spacing = 3, Alignment = new(0, 0.5f), ForceExpand = (true, false) },
                new SceneObject("Title") { card._title }, new SceneObject("Subtitle") { card._subtitle },
            },
            Parts.Icon("forward", Anchored.Right(14, 20, 20), "white/default"),
        };
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        SongsYouCanPlayItem item = new(json);
        _link = item.Link;
        _isExternal = item.External;
        _title.Text = item.Title;
        _subtitle.Text = item.Subtitle;
    }

    /// <summary>
    /// Reads the link at the time of the click, so the button set up in Build follows the latest
    /// Render.
    /// </summary>
    public void SelectAll() => this.OpenLink(_link, _isExternal);
}
