using Orvo.UI.Visual;

namespace Orvo.UI;

/// <summary>A button with the answer that closes the popup. The caller connects it to the popup.</summary>
public sealed class ModalDismissButton : SimpleButton
{
    public string DismissReason { get; set; } = "";

    /// <summary>The index of the button.</summary>
    public int DismissIndex { get; set; }
}
