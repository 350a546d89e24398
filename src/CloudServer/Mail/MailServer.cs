using MailKit.Net.Smtp;
using MailKit.Security;

namespace CloudServer;

/// <summary>Who delivers the mails of a cloud that others reach, and as whom.</summary>
internal sealed class MailServer
{
    private const int AlwaysEncrypted = 465;

    public string Host { get; init; } = "localhost";

    public int Port { get; init; } = 587;

    public string Sender { get; init; } = "tirro@localhost";

    /// <summary>Where links in mails begin: no mail program makes a link of what only the application opens. As whoever
    /// runs the server says it, and not as somebody asks for it: the links open accounts.</summary>
    public string Links { get; init; } = CloudLinks.Scheme;

    public string? User { get; init; }

    public string? Password { get; init; }

    /// <summary>Encrypted, but for a mail server on this computer.</summary>
    public async Task<SmtpClient> ConnectAsync(CancellationToken end)
    {
        SmtpClient client = new();
        try
        {
            await client.ConnectAsync(
                Host, Port,
                Port == AlwaysEncrypted ? SecureSocketOptions.SslOnConnect
                : Host is "localhost" or "127.0.0.1" ? SecureSocketOptions.None
                : SecureSocketOptions.StartTls,
                end);
            if (User is not null)
                await client.AuthenticateAsync(User, Password ?? "", end);
            return client;
        }
        catch
        {
            client.Dispose();
            throw;
        }
    }
}
