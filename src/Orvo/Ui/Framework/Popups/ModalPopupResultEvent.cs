using Orvo.Remoting.Analytics;

namespace Orvo.UI;

/// What a popup was answered.
public sealed class ModalPopupResultEvent : ITypedEvent
{
    public string PopupId = "";
    public string Result = "";
}
