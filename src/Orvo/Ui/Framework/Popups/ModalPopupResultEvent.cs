using Orvo.Remoting.Analytics;

namespace Orvo.UI;

/// <summary>Reports the answer with which a popup was closed.</summary>
public sealed class ModalPopupResultEvent : ITypedEvent
{
    public string PopupId = "";
    public string Result = "";
}
