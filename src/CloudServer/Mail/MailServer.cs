using MailKit.Net.Smtp;
using MailKit.Security;

namespace CloudServer;

/// <summary>The settings of the server that delivers mails.</summary>
internal sealed class MailServer
{
    /// <summary>The port on which connections are encrypted from the start.</summary>
    private const int EncryptedPort = 465;

    public string Host { get; init; } = "localhost";

    public int Port { get; init; } = 587;

    public string Sender { get; init; } = "tirro@localhost";

    /// <summary>The beginning of all links in mails: the server's public URL, since mail programs only recognise web
    /// links. It is a setting, and not taken from requests, which a stranger could forge: the links open
    /// accounts.</summary>
    public string Links { get; init; } = CloudLinks.Scheme;

    public string? User { get; init; }

    public string? Password { get; init; }

    /// <summary>Connects and signs in. The connection is encrypted, unless the mail server is on this
    /// computer.</summary>
    public async Task<SmtpClient> ConnectAsync(CancellationToken end)
    {
        // A school's own certificates may name a revocation list that can't be reached.
        SmtpClient client = new() { CheckCertificateRevocation = false };
        try
        {
            await client.ConnectAsync(
                Host, Port,
                Port == EncryptedPort ? SecureSocketOptions.SslOnConnect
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
