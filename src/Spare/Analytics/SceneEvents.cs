namespace Orvo.Remoting.Analytics.Scene;

/// <summary>The stars that the user gave the app, and the popup that asked for them.</summary>
public sealed class StarRatingEvent : ITypedEvent
{
    public int Stars;
    public string? Popup;
}

/// <summary>How often the app was started.</summary>
public sealed class SessionCountEvent : ITypedEvent
{
    public int Count;
    public string? FirstInstallDate;
}
