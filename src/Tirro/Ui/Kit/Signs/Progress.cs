using Orvo.UI.Visual;

namespace Tirro.UI;

/// <summary>Builds displays of progress.</summary>
internal static class Progress
{
    public const float Height = 8;

    private const float RingWidth = 7;

    /// <summary>Builds a bar for a progress from 0 to 100. Its <see cref="ProgressBar"/> takes new values.</summary>
    public static SceneObject Bar(
        RectNode rect, float percent, string colour = "action-primary", Colour? track = null,
        Gradient? gradient = null)
    {
        RectNode filled = new();
        return new("Progress")
        {
            rect, new LayoutElement { Preferred = new(-1, rect.SizeDelta.Y) },
            new Mask { Radius = rect.SizeDelta.Y / 2 },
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
    public static SceneObject Ring(RectNode rect, float fraction, string icon, string colour) => new("Level")
    {
        rect, new Ring { Thickness = RingWidth, Colour = Theme.Colour("bar-track") },
        new SceneObject("Done")
        {
            RectNode.Fill(), new Ring { Thickness = RingWidth, Amount = fraction, Colour = Theme.Colour(colour) },
        },
        Parts.Icon(icon, Anchored.Middle(24, 24), colour),
    };

    /// <summary>Builds a row of bars, one for each step.</summary>
    public static SceneObject Steps(RectNode rect, int done, int count) => new SceneObject("Steps")
    {
        rect, new HorizontalGroup { Spacing = 6, ForceExpand = (true, true) },
    }.With(Enumerable.Range(0, count).Select(i => new SceneObject("Step")
    {
        new RoundedImage
        {
            Radius = CornerRadius.Capsule, Colour = Theme.Colour(i < done ? "action-primary" : "bar-track"),
        },
    }));

    /// <summary>Builds a row of dots, one for each task.</summary>
    public static SceneObject Dots(RectNode rect, int done, int count) => new SceneObject("Done")
    {
        rect, new HorizontalGroup { Spacing = 5, Alignment = new(1, 0.5f) },
    }.With(Enumerable.Range(0, count).Select(i => new SceneObject("Task")
    {
        new LayoutElement { Preferred = new(10) },
        new RoundedImage
        {
            Radius = CornerRadius.Capsule, Colour = Theme.Colour(i < done ? "icon-success" : "bar-track"),
        },
    }));
}
