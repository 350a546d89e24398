/*
 * Assembles the object tree of a tooltip: a root without size at the target point, a small rotated
 * square as the arrow, and a bubble hanging below that point. One label is both handed to the
 * Tooltip component and placed in the bubble, whose height follows its content. Once the bubble
 * starts, KeepOnScreen shifts it sideways, reading the arrow's place from the root.
 */
namespace Tirro.UI;

/// <summary>Builds the bubble for <see cref="Tooltip.Show"/>, with an arrow that points to the position.</summary>
internal static class Tooltips
{
    private const float Width = 372;
    private const float ArrowSize = 8;
    private const string Background = "surface-dark";

    public static SceneObject Build()
    {
        var label = Parts.Label("", "Caption 1", "white/default");
        RectNode arrow =
            new() { Anchor = new(0.5f, 1), Position = new(0, -ArrowSize), SizeDelta = new(11), Rotation = 45 };
        return new("Tooltip")
        {
            new RectNode { Pivot = new(0.5f, 1), SizeDelta = Vector2.Zero }, new LayoutElement { Ignored = true },
            new Group(), new Tooltip { TextComponent = label },
            new SceneObject("Arrow") { arrow, new RoundedImage { Radius = 2, Colour = Theme.Colour(Background) } },
            new SceneObject("Bubble")
            {
                new RectNode
                {
                    Anchor = new(0.5f, 1), Pivot = new(0.5f, 1), Position = new(0, -ArrowSize),
                    SizeDelta = new(Width, 0),
                },
                new KeepOnScreen(), new RoundedImage { Radius = 14, Colour = Theme.Colour(Background) },
                new VerticalGroup { Padding = new(14, 10), ForceExpand = (true, false) },
                new SizeToContent { Vertical = Fit.Preferred },
                new SceneObject("Words") { label },
            },
        };
    }

    /// <summary>Moves the bubble into the screen, while the arrow stays.</summary>
    private sealed class KeepOnScreen : Behaviour
    {
        protected override void StartStep()
        {
            // The bubble's own position isn't final while it grows.
            if (Object.Parent is not { Parent: { } page } tip)
                return;
            // World positions and the surface width are divided by the page's scale, so that they
            // compare with Rect.Width, which is in page units.
            var pixelsPerUnit = page.Rect.ToWorld.M11;
            var arrowX = tip.Rect.WorldPosition.X / pixelsPerUnit;
            var screenWidth = Stage.Running.Surface.Width / pixelsPerUnit;
            // On a screen too narrow for the bubble and its margins, the limit is the centre.
            // Otherwise the lower bound could exceed the upper one and Math.Clamp would throw.
            var minX = Math.Min(Rect.Width / 2 + PageFrame.Margin, screenWidth / 2);
            // The position counts from the arrow, hence the subtraction: with minX 200 and the
            // arrow at 50, the bubble moves 150 to the right.
            Rect.Position = Rect.Position with { X = Math.Clamp(arrowX, minX, screenWidth - minX) - arrowX };
        }
    }
}
