using Orvo.Remoting.Analytics;

namespace Orvo.UI;

/// <summary>What a popup was answered.</summary>
public sealed class ModalPopupResultEvent : ITypedEvent
{
    public string PopupId = "";
    public string Result = "";
}
