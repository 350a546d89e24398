namespace Backend;

/// What is done by mail. Each mail has a link that opens the application, with a code that works once.
public sealed partial class Accounts
{
    private static readonly TimeSpan MailLife = TimeSpan.FromDays(1);

    public Task SendPasswordResetAsync(string email) => Run(() =>
    {
        Outbox.Check(email);
        var uid = _store.UidOf(email) ?? throw new CloudException(CloudError.NotFound, NoSuchUser);
        return Send(email, "Choose a new password", CodeKind.ResetPassword, uid, email);
    });

    public Task SendVerificationAsync() => Run(() => Required() is { Email: { } email } user
        ? Send(email, "Is this your address?", CodeKind.VerifyEmail, user.Uid, email)
        : throw new CloudException(CloudError.InvalidEmail, "An email address must be provided."));

    /// The new address counts once its link was opened.
    public Task SendChangeOfEmailAsync(string email) => Run(() =>
    {
        Outbox.Check(email);
        return _store.UidOf(email) is null
            ? Send(email, "Confirm your new address", CodeKind.ChangeEmail, Required().Uid, email)
            : throw new CloudException(CloudError.EmailInUse, InUse);
    });

    /// With the code of a reset mail.
    public async Task ResetPasswordAsync(string code, string password)
    {
        var hash = await HashAsync(password);
        await Run(() =>
        {
            var (uid, _) = _codes.Take(CodeKind.ResetPassword, code) ?? throw Expired();
            _store.SetPassword(uid, hash);
            return true;
        });
    }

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

    private bool Send(string to, string subject, CodeKind kind, string uid, string email)
    {
        var page = kind == CodeKind.ResetPassword ? CloudLinks.ResetPassword : CloudLinks.Confirm;
        var link = CloudLinks.Scheme + page + _codes.Issue(kind, uid, MailLife, email);
        _cloud.Outbox.Send(to, subject, $"{subject}\n\n{link}\n\nThe link works once, until tomorrow.\n");
        return true;
    }
}
