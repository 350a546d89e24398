namespace Backend;

/// <summary>A mail with a link. It isn't a record, since a generated ToString would put the link, which opens the
/// account, into logs.</summary>
public sealed class Mail(string to, string subject, string link)
{
    public string To => to;

    public string Subject => subject;

    public string Link => link;
}
