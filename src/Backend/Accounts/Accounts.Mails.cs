using Microsoft.Data.Sqlite;

namespace Backend;

/// What is done by mail: an outbox folder takes the place of a mail server. Each mail has a link with a code that
/// works once.
public sealed partial class Accounts
{
    private static readonly TimeSpan MailLife = TimeSpan.FromDays(1);

    private string Outbox => Path.Combine(_cloud.Options.DeviceFolder, "outbox");

    public Task SendPasswordResetAsync(string email) => Run(connection =>
    {
        var uid = connection.UidOf(email) ?? throw new CloudException(
            CloudError.NotFound, "There is no user record corresponding to this identifier. The user may have been deleted.");
        return Send(email, "Choose a new password", Link(connection, "reset", uid));
    });

    public Task SendVerificationAsync() => Run(connection =>
        Send(Required().Email ?? "", "Is this your address?", Link(connection, "verify", Required().Uid)));

    /// The new address counts once its link was opened.
    public Task SendChangeOfEmailAsync(string email) => Run(connection =>
    {
        Check(new EmailCredential(email, "unused"));
        if (connection.UidOf(email) is not null)
            throw new CloudException(CloudError.EmailInUse, "The email address is already in use by another account.");
        return Send(email, "Confirm your new address", Link(connection, "change", Required().Uid, email));
    });

    public Task ResetPasswordAsync(string code, string password) => Run(connection =>
    {
        if (password.Length < 6)
            throw new CloudException(CloudError.WeakPassword, "The given password is invalid.");
        var (uid, _) = connection.TakeCode("reset", code, Now) ?? throw Expired();
        return connection.Run("UPDATE accounts SET password = $2 WHERE uid = $1", uid, Secrets.HashPassword(password));
    });

    /// Somebody has opened the link of a verification mail, or of one about a change of address.
    public Task ConfirmAsync(string code) => Run(connection =>
    {
        var found = connection.TakeCode("verify", code, Now) ?? connection.TakeCode("change", code, Now) ?? throw Expired();
        connection.Run(
            "UPDATE accounts SET verified = 1, email = COALESCE($2, email) WHERE uid = $1", found.Uid, found.Detail);
        return found.Uid == CurrentUser?.Uid ? Refresh(connection, found.Uid) : null;
    });

    private static CloudException Expired() => new(CloudError.PermissionDenied, "The link has expired or was used before.");

    private string Link(SqliteConnection connection, string kind, string uid, string? detail = null) =>
        $"tirro://account/{kind}?code=" + connection.IssueCode(kind, uid, detail, Now + (long)MailLife.TotalMilliseconds);

    private bool Send(string to, string subject, string link)
    {
        Directory.CreateDirectory(Outbox);
        DeviceFile.Write(Outbox, $"{Now}-{Secrets.New(4)}.eml", $"To: {to}\nSubject: {subject}\n\n{subject}: {link}\n");
        return true;
    }
}
