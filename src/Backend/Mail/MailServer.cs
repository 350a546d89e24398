using System.Net;
using System.Net.Mail;

namespace Backend;

/// Who delivers the mails of a cloud that others reach, and as whom.
internal sealed class MailServer
{
    public string Host { get; init; } = "localhost";

    public int Port { get; init; } = 587;

    public string Sender { get; init; } = "tirro@localhost";

    public string? User { get; init; }

    public string? Password { get; init; }

    /// Encrypted, but for a mail server on this computer.
    public SmtpClient Connect() => new(Host, Port)
    {
        EnableSsl = Host is not ("localhost" or "127.0.0.1"),
        Credentials = User is null ? null : new NetworkCredential(User, Password),
    };
}
