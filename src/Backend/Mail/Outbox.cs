using System.Net.Mail;
using System.Net.Mime;
using System.Text;

namespace Backend;

/// <summary>A folder of mails. Any mail program opens them; a server may deliver them from there.</summary>
internal sealed class Outbox(string folder)
{
    /// <summary>How long the link in a mail works.</summary>
    public static readonly TimeSpan LinkLife = TimeSpan.FromDays(1);

    /// <summary>No mail server takes a longer one.</summary>
    private const int LongestAddress = 254;

    private const UnixFileMode Private = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;

    /// <summary>Another mail lies there.</summary>
    public event Action? Filled;

    public string Folder => folder;

    public string Sender { get; init; } = "hello@tirro.example";

    /// <summary>Where links begin in what is sent from here.</summary>
    public string Links
    {
        get;
        init => field = value.EndsWith('/') ? value : value + "/";
    } = CloudLinks.Scheme;

    public IEnumerable<string> Mails =>
        Directory.Exists(folder) ? Directory.EnumerateFiles(folder, "*.eml").Order() : [];

    /// <summary>Refuses what is no address, in words that people are shown.</summary>
    public static void Check(string address)
    {
        if (address.Length == 0)
            throw new CloudException(CloudError.InvalidEmail, "An email address must be provided.");
        if (address.Length > LongestAddress || !MailAddress.TryCreate(address, out var read) || read.Address != address)
            throw new CloudException(CloudError.InvalidEmail, "The email address is badly formatted.");
        // No mail finds the way to a computer without a domain.
        if (!read.Host.Trim('.').Contains('.'))
            throw new CloudException(CloudError.InvalidEmail, "Email address is not valid.");
    }

    /// <summary>Only a domain with accents has another name without them.</summary>
    public static bool NeedsUnicode(string address) => !Ascii.IsValid(address.AsSpan(0, address.LastIndexOf('@')));

    /// <summary>Where no mail server takes them, mails would lie there for ever. Diplomas may.</summary>
    public void ForgetOld()
    {
        try
        {
            foreach (var mail in Mails.Where(
                static mail => IsOver(mail, DateTimeOffset.UtcNow) && !HasAttachment(mail)))
                FileRetry.Delete(mail);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Mail] Old ones are still there: {error.Message}");
        }
    }

    /// <summary>Its link works no longer.</summary>
    public static bool IsOver(string mail, DateTimeOffset now) => now - File.GetLastWriteTimeUtc(mail) > LinkLife;

    public void Send(string to, string subject, string text, params IEnumerable<Attachment> attachments)
    {
        if (Filled is null)
            ForgetOld();
        // Nobody shall find half a mail, nor one that opens somebody else's account.
        var draft = Path.Combine(folder, ".new-" + Secrets.New(6));
        if (OperatingSystem.IsWindows())
            Directory.CreateDirectory(draft);
        else
            Directory.CreateDirectory(draft, Private);
        try
        {
            using MailMessage mail = new(Sender, to, subject, text)
            {
                BodyTransferEncoding = TransferEncoding.EightBit,
            };
            foreach (var attachment in attachments)
                mail.Attachments.Add(attachment);
            using (SmtpClient post = new()
            {
                DeliveryMethod = SmtpDeliveryMethod.SpecifiedPickupDirectory, PickupDirectoryLocation = draft,
                // Not every mail server takes such mails, so no other is written like them.
                DeliveryFormat = NeedsUnicode(to) ? SmtpDeliveryFormat.International : SmtpDeliveryFormat.SevenBit,
            })
                post.Send(mail);
            foreach (var written in Directory.GetFiles(draft))
                FileRetry.Move(written, Path.Combine(folder, Path.GetFileName(written)));
        }
        finally
        {
            FileRetry.DeleteFolder(draft);
        }

        Filled?.Invoke();
    }

    private static bool HasAttachment(string mail) => File.ReadLines(mail)
        .TakeWhile(static line => line.Length > 0)
        .Any(static line => line.StartsWith("Content-Type: multipart", StringComparison.OrdinalIgnoreCase));
}
