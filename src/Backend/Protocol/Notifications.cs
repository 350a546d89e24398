namespace Backend;

/// <summary>The names of what the cloud sends to devices without a call. Other versions know them, so they can't
/// change.</summary>
internal static class Notifications
{
    /// <summary>The changes of a node to which the device listens.</summary>
    public const string Changed = "node";

    /// <summary>The device has missed changes of a node, and has to read it again.</summary>
    public const string Missed = "missed";

    /// <summary>The device's user may no longer read a node.</summary>
    public const string Refused = "refused";

    /// <summary>The signed-in user has changed, or was signed out by another device.</summary>
    public const string User = "user";

    /// <summary>A mail was written to the device's own outbox. Also names mails in the commit log.</summary>
    public const string Mail = "mail";

    /// <summary>There are new messages. Also names them in the commit log.</summary>
    public const string Messages = "messages";
}
