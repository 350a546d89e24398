using Orvo.UI.Visual;

namespace Orvo.UI;

/// A button that knows how a popup ends with it. Whoever wires it hands that on to the popup.
public sealed class ModalDismissButton : SimpleButton
{
    public string DismissReason { get; set; } = "";

    /// Its place among the buttons, from 0.
    public int DismissIndex { get; set; }
}
