namespace Tirro.UI;

/// <summary>Darkens a control while the pointer is on it.</summary>
public sealed class HoverShade() : ControlStateOverlay(ControlState.Hovered)
{
    /// <summary>How far it extends beyond the control on the left and right.</summary>
    public float Overhang { get; init; }

    protected override SceneObject BuildOverlay() => new("Hover")
    {
        Anchored.Inside(-Overhang, 0, -Overhang, 0), new LayoutElement { Ignored = true },
        new RoundedImage
        {
            Colour = Theme.Colour("text-primary").WithAlpha(0.04f), Radius = Radius, IsHitTestVisible = false,
        },
    };
}
