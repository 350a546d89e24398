namespace Tirro.UI;

/// <summary>Draws a ring around a control that has the keyboard focus. It has a white edge, to be visible on dark
/// backgrounds.</summary>
public sealed class FocusRing() : ControlStateOverlay(ControlState.Focused)
{
    private const float Width = 2;

    /// <summary>The distance from the control's edge. A negative one puts the ring inside the control.</summary>
    public float Distance { get; init; } = 2;

    protected override SceneObject BuildOverlay() => new("Focus")
    {
        RectNode.Fill(-Width - Distance), new LayoutElement { Ignored = true },
        BuildLine(2 * Width, "surface-white"), BuildLine(Width, "focus-ring"),
    };

    private SceneObject BuildLine(float width, string colour) => new("Line")
    {
        RectNode.Fill(),
        new RoundedImage
        {
            Colour = Colour.Clear, Radius = Radius, Border = width, BorderColour = Theme.Colour(colour),
            IsHitTestVisible = false,
        },
    };
}
