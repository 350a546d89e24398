/*
 * Shows a clickable preview of a lesson and opens that lesson when clicked. Build assembles the
 * scene objects around one component and leaves the card inactive. Assigning Info then fills in
 * the title, icon and colours, and decides whether the card is visible. A click follows whichever
 * Info was assigned last.
 */
using Tirro.Learn;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.VideoLessons;

/// <summary>A card that leads to the next lesson, hidden if there is none.</summary>
public sealed class TirroNextVideo : Behaviour
{
    public required TextLabel Title { get; init; }

    /// <summary>The icon of the lesson's kind.</summary>
    public Icon LessonIcon { get; } = new();

    public RoundedImage Background { get; } = new() { Radius = 12 };

    /// <summary>
    /// The initial value goes straight to the backing field without running the setter, so the card
    /// stays as Build left it until the first assignment.
    /// </summary>
    public LessonInfo Info
    {
        get;
        set
        {
            field = value;
            Object.Active = value.LessonUrl.Length > 0;
            Title.Text = value.Text;
            var (icon, background, colour) = LessonStyle.ForUrl(value.LessonUrl);
            LessonIcon.Shape = Theme.Icon(icon);
            LessonIcon.Colour = Theme.Colour(colour);
            Background.Colour = Theme.Colour(background);
        }
    } = new();

    public void OnClick() => RouterSingleton.Redirect(Info.LessonUrl);

    /// <summary>Builds the card: large below the video in portrait, small on a wide screen.</summary>
    public static TirroNextVideo Build(RectNode rect, Vector2 pictureSize)
    {
        // The width must exceed 80 for the larger style; exactly 80 still gets the smaller one.
        var title = Parts.Label("", pictureSize.X > 80 ? "Title 2" : "Title 3");
        title.OverflowMode = TextOverflow.Ellipsis;
        title.Wrap = false;
        TirroNextVideo next = new() { Title = title };
        // Centres the picture vertically and reuses that gap on its left: a height of 88 with a 64
        // high picture gives 12. This needs a rect with a fixed height, since SizeDelta.Y is taken
        // as the card's height.
        var margin = (rect.SizeDelta.Y - pictureSize.Y) / 2;
        var iconSize = pictureSize.Y * 0.45f;
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject("Next lesson", active: false)
        {
            rect, next, new RoundedImage { Radius = Cards.Radius, Shadow = Theme.Elevation("1") },
            new Button { Clicked = { next.OnClick }, CountsDoubleClickOnce = true },
            new FocusRing { Radius = Cards.Radius }, new HoverShade { Radius = Cards.Radius },
            new SceneObject("Picture")
            {
                Anchored.Left(margin, pictureSize.X, pictureSize.Y), new Mask { Radius = 12 },
                next.Background,
            }.With(Parts.Arcs(pictureSize.X, pictureSize.Y, pictureSize.Y / 2, 0.38f))
                .With(new SceneObject("Sign") { Anchored.Middle(iconSize, iconSize), next.LessonIcon }),
            new SceneObject("Words")
            {
                Anchored.Inside(pictureSize.X + 2 * margin + 4, 0, 40, 0),
                new VerticalGroup { Alignment = new(0, 0.5f), ForceExpand = (true, false), Spacing = 2 },
                new SceneObject("About") { Parts.Label("Next lesson", "Caption 1", "text-secondary") },
                new SceneObject("Title") { title },
            },
            Parts.Icon("forward", Anchored.Right(14, 20, 20), "grey/500"),
        };
        return next;
    }
}
