namespace Tirro.UI;

/// Shows that the keyboard is on the control of this object, with a line around it.
public sealed class FocusRing : Component
{
    private const float Width = 2;
    private const float Distance = 2;

    private SceneObject? _ring;

    /// Of the control's own corners.
    public Radii Radius { get; init; } = Radii.Capsule;

    protected override void WakeStep() => Object.Get<Control>()?.StateChanged.AddListener(Show);

    private void Show(ControlState state)
    {
        var isFocused = state == ControlState.Focused;
        if (isFocused && _ring is null)
            Object.Add(_ring = Make());
        _ring?.Active = isFocused;
    }

    private SceneObject Make() => new("Focus")
    {
        RectNode.Fill(-Width - Distance), new LayoutElement { Ignored = true },
        new RoundedImage
        {
            Colour = Colour.Clear, Radius = Radius, Border = Width,
            BorderColour = Looks.Colour("focus-ring"), TakesHits = false,
        },
    };
}
