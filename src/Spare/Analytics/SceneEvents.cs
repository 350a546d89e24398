namespace Orvo.Remoting.Analytics.Scene;

public sealed class StarRatingEvent : ITypedEvent
{
    public int Stars;
    public string? Popup;
}

public sealed class SessionCountEvent : ITypedEvent
{
    public int Count;
    public string? FirstInstallDate;
}
