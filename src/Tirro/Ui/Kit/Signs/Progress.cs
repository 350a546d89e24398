using Orvo.UI.Visual;

namespace Tirro.UI;

/// <summary>Builds displays of progress.</summary>
internal static class Progress
{
    public const float Height = 8;

    private const float RingWidth = 7;

    /// <summary>Builds a progress bar. Its <see cref="ProgressBar"/> takes new values.</summary>
    public static SceneObject Bar(
        RectNode place, float percent, string colour = "action-primary", Colour? track = null,
        Gradient? gradient = null)
    {
        RectNode filled = new();
        return new("Progress")
        {
            place, new LayoutElement { Preferred = new(-1, place.SizeDelta.Y) },
            new Mask { Radius = place.SizeDelta.Y / 2 },
            new RoundedImage { Radius = CornerRadius.Capsule, Colour = track ?? Theme.Colour("bar-track") },
            new ProgressBar { ProgressDisplay = filled, Progress = percent },
            new SceneObject("Done")
            {
                filled,
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour(colour), Gradient = gradient },
            },
        };
    }

    /// <summary>Builds a ring around an icon, filled clockwise from the top by a fraction.</summary>
    public static SceneObject Ring(RectNode place, float part, string icon, string colour) => new("Level")
    {
        place, new Ring { Thickness = RingWidth, Colour = Theme.Colour("bar-track") },
        new SceneObject("Done")
        {
            RectNode.Fill(), new Ring { Thickness = RingWidth, Amount = part, Colour = Theme.Colour(colour) },
        },
        Parts.Icon(icon, Anchored.Middle(24, 24), colour),
    };

    /// <summary>Builds a row of bars, one for each step.</summary>
    public static SceneObject Steps(RectNode place, int done, int count) => new SceneObject("Steps")
    {
        place, new HorizontalGroup { Spacing = 6, ForceExpand = (true, true) },
    }.With(Enumerable.Range(0, count).Select(i => new SceneObject("Step")
    {
        new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour(i < done ? "action-primary" : "bar-track") },
    }));

    /// <summary>Builds a row of dots, one for each task.</summary>
    public static SceneObject Dots(RectNode place, int done, int count) => new SceneObject("Done")
    {
        place, new HorizontalGroup { Spacing = 5, Alignment = new(1, 0.5f) },
    }.With(Enumerable.Range(0, count).Select(i => new SceneObject("Task")
    {
        new LayoutElement { Preferred = new(10) },
        new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour(i < done ? "icon-success" : "bar-track") },
    }));
}
