using Orvo.UI.Visual;

namespace Orvo.UI;

/// <summary>A button that closes its popup with an answer. The code that builds the popup has to connect the
/// click.</summary>
public sealed class ModalDismissButton : SimpleButton
{
    public string DismissReason { get; set; } = "";

    /// <summary>The index of the button among those of the popup.</summary>
    public int DismissIndex { get; set; }
}
