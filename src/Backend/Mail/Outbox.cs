using System.Net.Mail;
using System.Net.Mime;

namespace Backend;

/// A folder of mails takes the place of a mail server. Any mail program opens them.
internal sealed class Outbox(string folder)
{
    private const string Sender = "hello@tirro.example";

    public void Send(string to, string subject, string text, params IEnumerable<Attachment> attachments)
    {
        Directory.CreateDirectory(folder);
        using MailMessage mail = new(Sender, to, subject, text) { BodyTransferEncoding = TransferEncoding.EightBit };
        foreach (var attachment in attachments)
            mail.Attachments.Add(attachment);
        using SmtpClient writer = new()
        {
            DeliveryMethod = SmtpDeliveryMethod.SpecifiedPickupDirectory, PickupDirectoryLocation = folder,
        };
        writer.Send(mail);
    }
}
