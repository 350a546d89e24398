using System.Net.Mail;
using System.Runtime.CompilerServices;

namespace Backend;

/// What somebody finds in their mailbox. Its text form tells nothing, for the link opens the account.
public sealed class ArrivedMail(string to, string subject, string link)
{
    public string To => to;

    public string Subject => subject;

    public string Link => link;
}

/// What is done by mail. Each mail has a link that opens the application, with a code that works once.
public sealed partial class Accounts
{
    private static readonly TimeSpan MailLife = TimeSpan.FromDays(1);

    /// A mail lies in this device's own folder, where nobody would look for it.
    public event Action<ArrivedMail>? MailArrived;

    public Task SendPasswordResetAsync(string email) => Run(() =>
    {
        if (email.Length == 0)
            throw new CloudException(CloudError.InvalidEmail, "Empty email address.");
        Outbox.Check(email);
        var uid = _store.UidOf(email) ?? throw NoSuchUser;
        // Whoever reads this mail can open the account.
        var outbox = _mailboxes.Find(uid) ?? throw new CloudException(
            CloudError.NotFound, "The mail can't be delivered: this account isn't known on any device here.");
        return Send(outbox, email, "Choose a new password", CodeKind.ResetPassword, uid, email);
    });

    public Task SendVerificationAsync() => Run(() => Required() is { Email: { } email } user
        ? Send(_cloud.Outbox, email, "Is this your address?", CodeKind.VerifyEmail, user.Uid, email)
        : throw new CloudException(CloudError.InvalidEmail, "An email address must be provided."));

    /// The new address counts once its link was opened.
    public Task SendChangeOfEmailAsync(string email) => Run(() =>
    {
        Outbox.Check(email);
        return _store.UidOf(email) is null
            ? Send(_cloud.Outbox, email, "Confirm your new address", CodeKind.ChangeEmail, Required().Uid, email)
            : throw new CloudException(CloudError.EmailInUse, InUse);
    });

    /// With the code of a reset mail. Whoever else was signed in, or has a key or a code, is locked out.
    public async Task ResetPasswordAsync(string code, string password)
    {
        var hash = await Passwords.HashAsync(password);
        await ReplacePassword(() => (_codes.Take(CodeKind.ResetPassword, code) ?? throw Expired()).Uid, hash);
    }

    private Task ReplacePassword(Func<string> findUid, string hash, [CallerMemberName] string name = "") =>
        _cloud.Ask(name, Offline.Fails, () =>
        {
            var session = _cloud.Commit(() =>
            {
                var uid = findUid();
                _store.SetPassword(uid, hash);
                _store.ReleaseDevice(uid);
                _passwords.ForgetTries(uid);
                _codes.DeleteAll(uid);
                return _user?.Uid == uid ? _session.Renew(uid) : null;
            });
            if (session is not null)
                _session.Keep(session);
            return true;
        });

    /// Somebody has opened the link of a verification mail, or of one about a change of address.
    public Task ConfirmAsync(string code) => Run(() =>
    {
        var verified = _codes.Take(CodeKind.VerifyEmail, code);
        // An address that was replaced since does not come back.
        if (verified is { } old && _store.Find(old.Uid)?.Email != old.Detail)
            verified = null;
        var (uid, email) = verified ?? _codes.Take(CodeKind.ChangeEmail, code) ?? throw Expired();
        if (_store.UidOf(email) is { } owner && owner != uid)
            throw new CloudException(CloudError.EmailInUse, InUse);
        _store.SetEmail(uid, email, isVerified: true);
        return true;
    });

    private static CloudException Expired() =>
        new(CloudError.PermissionDenied, "The link has expired or was used before.");

    private bool Send(Outbox outbox, string to, string subject, CodeKind kind, string uid, string email)
    {
        var page = kind == CodeKind.ResetPassword ? CloudLinks.ResetPassword : CloudLinks.Confirm;
        var link = CloudLinks.Scheme + page + _codes.Issue(kind, uid, MailLife, email);
        try
        {
            outbox.Send(to, subject, $"{subject}\n\n{link}\n\nThe link works once, until tomorrow.\n");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or SmtpException)
        {
            throw new CloudException(CloudError.Unknown, "Unknown error: the mail was not written.", error);
        }

        if (Path.GetFullPath(outbox.Folder) == Path.GetFullPath(_cloud.Outbox.Folder))
            _cloud.Post(() => MailArrived?.Invoke(new(to, subject, link)));
        return true;
    }
}
