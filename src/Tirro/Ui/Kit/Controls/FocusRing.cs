namespace Tirro.UI;

/// <summary>Shows that the keyboard is on the control of this object, with a line around it. A white one inside it is
/// seen where the ground is as dark.</summary>
public sealed class FocusRing() : ControlStateOverlay(ControlState.Focused)
{
    private const float Width = 2;

    /// <summary>From the control's edge. Below 0 it lies inside, where there is no room around.</summary>
    public float Distance { get; init; } = 2;

    protected override SceneObject Make() => new("Focus")
    {
        RectNode.Fill(-Width - Distance), new LayoutElement { Ignored = true },
        Line(2 * Width, "surface-white"), Line(Width, "focus-ring"),
    };

    private SceneObject Line(float width, string colour) => new("Line")
    {
        RectNode.Fill(),
        new RoundedImage
        {
            Colour = Colour.Clear, Radius = Radius, Border = width, BorderColour = Theme.Colour(colour),
            IsHitTestVisible = false,
        },
    };
}
