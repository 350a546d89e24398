using System.Net.Mail;
using System.Net.Mime;

namespace Backend;

/// <summary>A folder of mails takes the place of a mail server, if none is given. Any mail program opens
/// them.</summary>
internal sealed class Outbox(string folder, MailServer? server = null)
{
    private const string Sender = "hello@tirro.example";

    public string Folder => folder;

    /// <summary>Where links begin in what is sent from here.</summary>
    public string Links => server?.Links ?? CloudLinks.Scheme;

    /// <summary>Refuses what is no address, in words that people are shown.</summary>
    public static void Check(string address)
    {
        if (address.Length == 0)
            throw new CloudException(CloudError.InvalidEmail, "An email address must be provided.");
        if (!MailAddress.TryCreate(address, out var read) || read.Address != address)
            throw new CloudException(CloudError.InvalidEmail, "The email address is badly formatted.");
        // No mail finds the way to a computer without a domain.
        if (!read.Host.Trim('.').Contains('.'))
            throw new CloudException(CloudError.InvalidEmail, "Email address is not valid.");
    }

    public void Send(string to, string subject, string text, params IEnumerable<Attachment> attachments)
    {
        Directory.CreateDirectory(folder);
        MailMessage mail = new(server?.Sender ?? Sender, to, subject, text)
        {
            BodyTransferEncoding = TransferEncoding.EightBit,
        };
        foreach (var attachment in attachments)
            mail.Attachments.Add(attachment);
        if (server is not null)
        {
            // That takes a while, which nobody waits for.
            Task.Run(() => Send(mail, server.Connect())).LogErrors();
            return;
        }

        Send(mail, new SmtpClient
        {
            DeliveryMethod = SmtpDeliveryMethod.SpecifiedPickupDirectory, PickupDirectoryLocation = folder,
        });
    }

    private static void Send(MailMessage mail, SmtpClient post)
    {
        using (mail)
        using (post)
            post.Send(mail);
    }
}
