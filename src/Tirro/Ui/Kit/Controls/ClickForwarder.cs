namespace Tirro.UI;

/// <summary>Forwards clicks to a small button inside it, so that the label of a switch works as well. It doesn't take
/// the keyboard focus.</summary>
public sealed class ClickForwarder : Component, IPointerClick
{
    public required Button Button { get; init; }

    public void PointerClick(PointerEvent pointer) => Button.Press();
}
