namespace Tirro.UI;

/// <summary>Takes clicks for a small button in it, so that the words beside a switch turn it too. The keyboard knows
/// only the button.</summary>
public sealed class ClickForwarder : Component, IPointerClick
{
    public required Button Button { get; init; }

    public void PointerClick(PointerEvent pointer) => Button.Press();
}
