using System.Net.Mail;

namespace Backend;

/// <summary>What is done by mail. Each mail has a link that opens the application, with a code that works
/// once.</summary>
internal sealed partial class AccountService
{
    private const string ResetSubject = "Your new Tirro password";

    /// <summary>Somebody has opened the link of a verification mail, or of one about a change of address.</summary>
    public Task ConfirmAsync(string code) => _cloud.RunAsync(() => _cloud.Commit(() =>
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
    }));

    /// <summary>Somebody has forgotten their password elsewhere, and here is their mailbox. A log keeps no secrets, so
    /// the link is another one than in the mail.</summary>
    public void HearMails(IReadOnlyList<NodeWrite> mailboxes)
    {
        foreach (var (path, folder) in mailboxes)
            foreach (var caller in _cloud.Callers.Where(c => c.IsHere && c.Outbox.Folder.Equals(folder)))
                _cloud.Do(() => _cloud.Commit(() => _store.Find(path[0]) is { Email: { } email } user
                    ? Tell(caller, email, ResetSubject, NewPage(CodeKind.ResetPassword, user.Uid, email))
                    : null));
    }

    private void AddMails()
    {
        _cloud.Add(nameof(Accounts.SendPasswordResetAsync), (caller, call) =>
        {
            var email = call.Text("email");
            if (email.Length == 0)
                throw new CloudException(CloudError.InvalidEmail, "Empty email address.");
            Outbox.Check(email);
            if (_store.UidOf(email) is { } uid)
                return _cloud.Commit(() => SendReset(caller, uid));
            // Nobody goes through a list of addresses here.
            CountFrom(caller);
            throw NoSuchUser;
        });
        Add(nameof(Accounts.SendVerificationAsync), (caller, _) => Required(caller) is { Email: { } email } user
            ? Send(caller, caller.Outbox, email, "Is this your address?", CodeKind.VerifyEmail, user.Uid)
            : throw new CloudException(CloudError.InvalidEmail, "An email address must be provided."));
        // The new address counts once its link was opened.
        _cloud.Add(nameof(Accounts.SendChangeOfEmailAsync), (caller, call) =>
        {
            var email = call.Text("email");
            Outbox.Check(email);
            var uid = Required(caller).Uid;
            CountFrom(caller);
            return _store.UidOf(email) is null
                ? _cloud.Commit(() => Send(
                    caller, caller.Outbox, email, "Confirm your new address", CodeKind.ChangeEmail, uid))
                : throw new CloudException(CloudError.EmailInUse, InUse);
        });
        _cloud.AddSlow(nameof(Accounts.ResetPasswordAsync), async (caller, call) =>
        {
            var (password, code) = (call.Text("password"), call.Text("code"));
            Passwords.CheckStrength(password);
            // A hash takes long, and anybody could ask for one.
            var (uid, _) = _codes.Find(CodeKind.ResetPassword, code) ?? throw Expired();
            _cloud.Commit(() => _passwords.CountReset(uid));
            var hash = await _passwords.HashAsync(password, caller);
            return ReplacePassword(
                caller, () => (_codes.Take(CodeKind.ResetPassword, code) ?? throw Expired()).Uid, hash);
        });
    }

    private object? SendReset(Caller caller, string uid)
    {
        // Whoever reads this mail can open the account. A server's post brings it to its owner, and to nobody else.
        var outbox = caller.IsHere ? _mailboxes.Find(uid, caller.Outbox) : caller.Outbox;
        if (outbox is null)
            throw new CloudException(
                CloudError.NotFound, "The mail can't be delivered: this account isn't known on any device here.");
        // As its owner wrote it: another address may count as the same, and be somebody else's.
        var address = _store.Find(uid)?.Email ?? throw NoSuchUser;
        return Send(caller, outbox, address, ResetSubject, CodeKind.ResetPassword, uid);
    }

    private static CloudException Expired() =>
        new(CloudError.PermissionDenied, "The link has expired or was used before.");

    private object? Send(Caller caller, Outbox outbox, string to, string subject, CodeKind kind, string uid)
    {
        if (!caller.IsHere)
            _passwords.CountMail(
                caller, kind, to, isProven: _store.Find(uid) is { IsEmailVerified: true } user && user.Email == to);
        var page = NewPage(kind, uid, to);
        try
        {
            outbox.Send(to, subject, $"""
                Hello!

                {ReasonFor(kind)}

                {outbox.Links}{page}

                The link works once, within a day. If it wasn't you, do nothing.

                """);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or SmtpException)
        {
            throw new CloudException(CloudError.Unknown, "Unknown error: the mail was not written.", error);
        }

        // Never over a network: whoever asks need not be who may read the mail.
        if (!caller.IsHere)
            return null;
        if (outbox.Folder == caller.Outbox.Folder)
            return Tell(caller, to, subject, page);
        _cloud.Commits.Add(Accounts.Mailed, [new([uid], outbox.Folder)]);
        return null;
    }

    private static string ReasonFor(CodeKind kind) => kind switch
    {
        CodeKind.ResetPassword =>
            "Somebody, probably you, asked for a new Tirro password. Open this link to choose one:",
        CodeKind.ChangeEmail =>
            "Somebody, probably you, wants to use this address for their Tirro account. Open this link to confirm it:",
        _ => "Somebody, probably you, has a Tirro account with this address. Open this link to confirm it:",
    };

    private string NewPage(CodeKind kind, string uid, string to) =>
        (kind == CodeKind.ResetPassword ? CloudLinks.ResetPassword : CloudLinks.Confirm)
        + _codes.Issue(kind, uid, Outbox.LinkLife, detail: to);

    private static object? Tell(Caller caller, string to, string subject, string page)
    {
        caller.Tell(
            Accounts.Mailed, CallData.Of(("to", to), ("subject", subject), ("link", CloudLinks.Scheme + page)));
        return null;
    }
}
