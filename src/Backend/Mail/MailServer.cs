using System.Net;
using System.Net.Mail;

namespace Backend;

/// <summary>Who delivers the mails of a cloud that others reach, and as whom.</summary>
internal sealed class MailServer
{
    public string Host { get; init; } = "localhost";

    public int Port { get; init; } = 587;

    public string Sender { get; init; } = "tirro@localhost";

    /// <summary>Where links in mails begin: no mail program makes a link of what only the application opens. As whoever
    /// runs the server says it, and not as somebody asks for it: the links open accounts.</summary>
    public string Links
    {
        get;
        init => field = value.EndsWith('/') ? value : value + "/";
    } = CloudLinks.Scheme;

    public string? User { get; init; }

    public string? Password { get; init; }

    /// <summary>Encrypted, but for a mail server on this computer.</summary>
    public SmtpClient Connect() => new(Host, Port)
    {
        EnableSsl = Host is not ("localhost" or "127.0.0.1"),
        Credentials = User is null ? null : new NetworkCredential(User, Password),
    };
}
