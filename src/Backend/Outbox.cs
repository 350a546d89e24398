using System.Globalization;
using System.Net.Mail;
using System.Net.Mime;
using System.Text;

namespace Backend;

/// <summary>A folder to which mails are written as files. A server delivers them from there; on a single computer, any
/// mail program can open them.</summary>
internal sealed class Outbox(string folder)
{
    /// <summary>How long the links in mails work.</summary>
    public static readonly TimeSpan LinkLifetime = TimeSpan.FromDays(1);

    /// <summary>The longest address that mail servers accept.</summary>
    private const int MaxAddressLength = 254;

    /// <summary>How often expired mails are searched for. Where nobody delivers them, there may be thousands.</summary>
    private static readonly TimeSpan DeletionInterval = TimeSpan.FromHours(1);

    private const UnixFileMode OwnerOnly = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;

    private DateTime _lastDeletion;

    /// <summary>Raised after a mail was written.</summary>
    public event Action? MailAdded;

    public string Folder => folder;

    public string Sender { get; init; } = "hello@tirro.example";

    /// <summary>The beginning of all links in mails: the server's URL, or the application's own scheme.</summary>
    public string LinkPrefix
    {
        get;
        init => field = value.EndsWith('/') ? value : value + "/";
    } = CloudLinks.Scheme;

    public IEnumerable<string> MailPaths =>
        Directory.Exists(folder) ? Directory.EnumerateFiles(folder, "*.eml").Order() : [];

    /// <summary>Throws if an email address isn't valid, with a message for the user.</summary>
    public static void CheckEmailAddress(string address)
    {
        if (address.Length == 0)
            throw new CloudException(CloudError.InvalidEmail, "An email address must be provided.");
        if (address.Length > MaxAddressLength || HasUnusualCharacters(address)
            || !MailAddress.TryCreate(address, out var parsed) || parsed.Address != address)
        {
            throw new CloudException(CloudError.InvalidEmail, "The email address is badly formatted.");
        }

        // A host without a domain can't be reached by mail.
        if (!parsed.Host.Trim('.').Contains('.'))
            throw new CloudException(CloudError.InvalidEmail, "Email address is not valid.");
    }

    /// <summary>Whether an email address needs a mail server with Unicode support. Special characters in the domain
    /// don't count, since they have an ASCII form.</summary>
    public static bool NeedsUnicode(string address) => !Ascii.IsValid(address.AsSpan(0, address.LastIndexOf('@')));

    /// <summary>Deletes mails whose links have expired. Diplomas, which have an attachment, stay.</summary>
    public void DeleteExpired()
    {
        try
        {
            foreach (var mail in MailPaths.Where(
                static mail => IsExpired(mail, DateTimeOffset.UtcNow) && !HasAttachment(mail)))
            {
                FileRetry.Delete(mail);
            }
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Mail] Expired mails couldn't be deleted: {error.Message}");
        }
    }

    /// <summary>Whether the link in a mail has expired.</summary>
    /// <param name="mail">The path of the mail.</param>
    public static bool IsExpired(string mail, DateTimeOffset now) =>
        now - File.GetLastWriteTimeUtc(mail) > LinkLifetime;

    /// <summary>Deletes all mails of a user, or those of guests without an account.</summary>
    public void DeleteMailsOf(string? uid)
    {
        var prefix = GetNamePrefix(uid);
        try
        {
            foreach (var mail in MailPaths.Where(
                mail => Path.GetFileName(mail).StartsWith(prefix, StringComparison.Ordinal)))
            {
                FileRetry.Delete(mail);
            }
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Mail] Mails of a deleted user may still be here: {error.Message}");
        }
    }

    /// <param name="uid">The user whom the mail is about; null for a guest without an account.</param>
    public void AddMail(
        string? uid, string to, string subject, string text, params IEnumerable<Attachment> attachments)
    {
        // A server that delivers the mails also deletes the expired ones, and logs an error for each.
        if (MailAdded is null && DateTime.UtcNow - _lastDeletion > DeletionInterval)
        {
            _lastDeletion = DateTime.UtcNow;
            Task.Run(DeleteExpired).LogErrors();
        }

        // Other users of the computer may not read the mails, since their links open accounts.
        if (OperatingSystem.IsWindows())
            Directory.CreateDirectory(folder);
        else
            Directory.CreateDirectory(folder, OwnerOnly);
        // Write to another folder first, so that nobody finds half a mail.
        var draft = Directory.CreateDirectory(Path.Combine(folder, ".new-" + Secrets.Create(6))).FullName;
        try
        {
            using MailMessage mail = new(Sender, to, subject, text)
            {
                BodyTransferEncoding = TransferEncoding.EightBit,
            };
            foreach (var attachment in attachments)
                mail.Attachments.Add(attachment);
            using (SmtpClient client = new()
            {
                DeliveryMethod = SmtpDeliveryMethod.SpecifiedPickupDirectory, PickupDirectoryLocation = draft,
                // Not every mail server accepts this format, so it is only used where necessary.
                DeliveryFormat = NeedsUnicode(to) ? SmtpDeliveryFormat.International : SmtpDeliveryFormat.SevenBit,
            })
            {
                client.Send(mail);
            }

            foreach (var written in Directory.GetFiles(draft))
                FileRetry.Move(written, Path.Combine(folder, GetNamePrefix(uid) + Path.GetFileName(written)));
        }
        finally
        {
            FileRetry.DeleteFolder(draft);
        }

        MailAdded?.Invoke();
    }

    /// <summary>Returns the beginning of the names of a user's mails. It is a digest, since a uid may contain any
    /// characters.</summary>
    private static string GetNamePrefix(string? uid) => uid is null ? "guest-" : Secrets.Digest(uid)[..16] + "-";

    /// <summary>Whether an address has invisible characters, or letters that can also be written as others. It would
    /// look like the address of somebody else.</summary>
    private static bool HasUnusualCharacters(string address) =>
        address.EnumerateRunes().Any(static character => character == Rune.ReplacementChar
            || Rune.GetUnicodeCategory(character) is UnicodeCategory.Control or UnicodeCategory.Format
            || IsRareForm(character))
        || !address.IsNormalized(NormalizationForm.FormKC);

    /// <summary>Whether a letter is a rare form of another one: as wide as a Chinese character, or not the usual capital
    /// of its small letter, such as the Kelvin sign. Also works on a server, where texts can't be normalised.</summary>
    private static bool IsRareForm(Rune letter) => letter.Value is >= 0xFF00 and < 0xFFF0
        || (Rune.ToLowerInvariant(letter) is var small && small != letter && Rune.ToUpperInvariant(small) != letter);

    private static bool HasAttachment(string mail) => File.ReadLines(mail)
        .TakeWhile(static line => line.Length > 0)
        .Any(static line => line.StartsWith("Content-Type: multipart", StringComparison.OrdinalIgnoreCase));
}
