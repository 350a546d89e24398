namespace Tirro.UI;

/// <summary>Darkens the control of this object a little while the pointer is on it.</summary>
public sealed class HoverShade() : StateMark(ControlState.Hovered)
{
    /// <summary>How far it reaches beyond the control, on the left and on the right.</summary>
    public float Around { get; init; }

    protected override SceneObject Make() => new("Hover")
    {
        Anchored.Inside(-Around, 0, -Around, 0), new LayoutElement { Ignored = true },
        new RoundedImage { Colour = Theme.Colour("text-primary").WithAlpha(0.04f), Radius = Radius, IsHitTestVisible = false },
    };
}
