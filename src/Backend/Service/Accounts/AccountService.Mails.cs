using System.Net.Mail;

namespace Backend;

/// <summary>The calls that send a mail or need one. Each mail has a link that opens the application with a code that
/// works once.</summary>
internal sealed partial class AccountService
{
    private const string ResetSubject = "Your new Tirro password";

    /// <summary>Confirms the email address that a code from a mail stands for, and makes it the account's address if it
    /// is a new one.</summary>
    /// <param name="address">The network address of whoever has opened the link.</param>
    public Task ConfirmAsync(string code, string address) => _cloud.CommitAsync(address, () =>
    {
        var verified = _codes.Consume(CodeKind.VerifyEmail, code);
        // The code is void if the account has changed its address since.
        if (verified is { } old && _accounts.Find(old.Uid)?.Email != old.Detail)
            verified = null;
        var (uid, email) = verified ?? _codes.Consume(CodeKind.ChangeEmail, code) ?? throw LinkExpired();
        if (_accounts.FindUid(email) is { } owner && owner != uid)
            throw new CloudException(CloudError.EmailInUse, EmailInUseMessage);
        _accounts.SetEmail(uid, email, isVerified: true);
        return true;
    });

    /// <summary>Notifies the devices to whose outbox folders another process has written a reset mail. Each gets a link
    /// with a new code, since the commit log contains no secrets.</summary>
    /// <param name="mailboxes">The path is the account's uid, the value is the outbox folder.</param>
    public void OnMailsSent(IReadOnlyList<NodeWrite> mailboxes)
    {
        foreach (var (path, folder) in mailboxes)
        {
            foreach (var caller in _cloud.Callers.Where(c => c.IsLocal && c.Outbox.Folder.Equals(folder)))
            {
                _cloud.Post(() => _cloud.Commit(() => _accounts.Find(path[0]) is { Email: { } email } user
                    ? NotifyOfMail(caller, email, ResetSubject, CreateLink(CodeKind.ResetPassword, user.Uid, email))
                    : null));
            }
        }
    }

    private void AddMailCalls()
    {
        _cloud.Calls.Add(nameof(Accounts.SendPasswordResetAsync), (caller, call) =>
        {
            var email = call.GetText("email");
            if (email.Length == 0)
                throw new CloudException(CloudError.InvalidEmail, "Empty email address.");
            Outbox.CheckEmailAddress(email);
            if (_accounts.FindUid(email) is { } uid)
                return _cloud.Commit(() => SendReset(caller, uid));
            // Counts as an attempt, so that nobody can test a list of addresses.
            CountAttempt(caller);
            throw NoSuchUserError;
        });
        Add(nameof(Accounts.SendVerificationAsync), (caller, _) => RequireUser(caller) is { Email: { } email } user
            ? Send(caller, caller.Outbox, email, "Is this your address?", CodeKind.VerifyEmail, user.Uid)
            : throw new CloudException(CloudError.InvalidEmail, "An email address must be provided."));
        // Needs the current password just before, as the new address opens the account. It counts once its link was
        // opened.
        _cloud.Calls.Add(nameof(Accounts.SendChangeOfEmailAsync), (caller, call) =>
        {
            var email = call.GetText("email");
            Outbox.CheckEmailAddress(email);
            var uid = RequireUser(caller).Uid;
            if (caller.ReauthenticatedUid != uid)
                throw new CloudException(CloudError.WrongPassword, "Please type your password again.");
            CountAttempt(caller);
            return _accounts.FindUid(email) is null
                ? _cloud.Commit(() => Send(
                    caller, caller.Outbox, email, "Confirm your new address", CodeKind.ChangeEmail, uid))
                : throw new CloudException(CloudError.EmailInUse, EmailInUseMessage);
        });
        _cloud.Calls.AddAsync(nameof(Accounts.ResetPasswordAsync), async (caller, call) =>
        {
            var (password, code) = (call.GetText("password"), call.GetText("code"));
            PasswordChecker.CheckStrength(password);
            // Check the code before hashing: a hash takes long, and anybody could ask for one.
            var uid = FindOwner(_codes.Find(CodeKind.ResetPassword, code));
            _cloud.Commit(() => _passwords.CountReset(uid));
            var hash = await _passwords.HashAsync(password, caller);
            return ReplacePassword(caller, () => FindOwner(_codes.Consume(CodeKind.ResetPassword, code)), hash);
        });
    }

    /// <summary>Returns the user of a code, which is void if the account has changed its address since.</summary>
    private string FindOwner((string Uid, string Email)? code) =>
        code is var (uid, email) && _accounts.Find(uid)?.Email == email ? uid : throw LinkExpired();

    private object? SendReset(Caller caller, string uid)
    {
        // The mail can open the account, so only its owner may read it. A server mails it to the owner; a local cloud
        // only has folders.
        var outbox = caller.IsLocal ? _mailboxes.Find(uid, caller.Outbox) : caller.Outbox;
        if (outbox is null)
        {
            throw new CloudException(
                CloudError.NotFound, "The mail can't be delivered: this account isn't known on any device here.");
        }
        // Use the stored address: the caller's may differ in letter case, and reach another mailbox.
        var address = _accounts.Find(uid)?.Email ?? throw NoSuchUserError;
        return Send(caller, outbox, address, ResetSubject, CodeKind.ResetPassword, uid);
    }

    private static CloudException LinkExpired() =>
        new(CloudError.PermissionDenied, "The link has expired or was used before. Please ask for a new one.");

    private object? Send(Caller caller, Outbox outbox, string to, string subject, CodeKind kind, string uid)
    {
        if (!caller.IsLocal)
        {
            _passwords.CountMail(
                caller, kind, to, isProven: _accounts.Find(uid) is { IsEmailVerified: true } user && user.Email == to);
        }

        var page = CreateLink(kind, uid, to);
        try
        {
            outbox.AddMail(uid, to, subject, $"""
                Hello!

                {ReasonFor(kind)}

                {outbox.LinkPrefix}{page}

                The link works once, within a day. If it wasn't you, do nothing.

                """);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or SmtpException)
        {
            throw new CloudException(CloudError.Unknown, "Unknown error: the mail was not written.", error);
        }

        // Never send the link to the caller over a network: it may not be the owner of the mailbox.
        if (!caller.IsLocal)
            return null;
        if (outbox.Folder == caller.Outbox.Folder)
            return NotifyOfMail(caller, to, subject, page);
        _cloud.Commits.Add(Notifications.Mail, [new([uid], outbox.Folder)]);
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

    private string CreateLink(CodeKind kind, string uid, string to) =>
        (kind == CodeKind.ResetPassword ? CloudLinks.ResetPassword : CloudLinks.Confirm)
        + _codes.Issue(kind, uid, Outbox.LinkLifetime, detail: to);

    private static object? NotifyOfMail(Caller caller, string to, string subject, string page)
    {
        caller.Send(
            Notifications.Mail, CallData.CreateMap(
                ("to", to), ("subject", subject), ("link", CloudLinks.Scheme + page)));
        return null;
    }
}
