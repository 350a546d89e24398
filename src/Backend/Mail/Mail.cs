namespace Backend;

/// <summary>What somebody finds in their mailbox. Its text form tells nothing, for the link opens the
/// account.</summary>
public sealed class Mail(string to, string subject, string link)
{
    public string To => to;

    public string Subject => subject;

    public string Link => link;
}
