using Orvo.Remoting.Analytics;

namespace Tirro.Shell;

/// <summary>What the learner has shared.</summary>
public enum ShareType
{
    Song = 0,
    Playlist = 1,
    Invite = 2,
}

/// <summary>Reports what the learner has shared, and how.</summary>
public sealed class ShareEvent : ITypedEvent
{
    public ShareType Type;
    public string ShareId = "";

    /// <summary>The way by which it was shared, such as "clipboard", or null if the learner has cancelled.</summary>
    public string? ShareTarget;
}
