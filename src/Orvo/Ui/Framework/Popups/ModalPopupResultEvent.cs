using Orvo.Remoting.Analytics;

namespace Orvo.UI;

public sealed class ModalPopupResultEvent : ITypedEvent
{
    public string PopupId = "";
    public string Result = "";
}
