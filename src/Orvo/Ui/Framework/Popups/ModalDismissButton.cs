using Orvo.UI.Visual;

namespace Orvo.UI;

/// <summary>A button that knows how a popup ends with it. Whoever wires it hands that on to the popup.</summary>
public sealed class ModalDismissButton : SimpleButton
{
    public string DismissReason { get; set; } = "";

    /// <summary>Its place among the buttons, from 0.</summary>
    public int DismissIndex { get; set; }
}
