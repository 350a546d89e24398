namespace Tirro.UI;

/// Darkens the control of this object a little while the pointer is on it.
public sealed class HoverShade : Component
{
    private SceneObject? _shade;

    /// Of the control's own corners.
    public Radii Radius { get; init; } = Radii.Capsule;

    /// How far it reaches beyond the control, on the left and on the right.
    public float Around { get; init; }

    protected override void WakeStep() => Object.Get<Control>()?.StateChanged.AddListener(Show);

    private void Show(ControlState state)
    {
        var isHovered = state == ControlState.Hovered;
        if (isHovered && _shade is null)
            Object.Add(_shade = Make());
        _shade?.Active = isHovered;
    }

    private SceneObject Make() => new("Hover")
    {
        Place.Inside(-Around, 0, -Around, 0), new LayoutElement { Ignored = true },
        new RoundedImage { Colour = Looks.Colour("text-primary").WithAlpha(0.04f), Radius = Radius, TakesHits = false },
    };
}
