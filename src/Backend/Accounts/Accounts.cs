using System.Net.Mail;
using Microsoft.Data.Sqlite;

namespace Backend;

/// Signing in and out, and the accounts themselves. The user who is signed in stays so over a restart.
public sealed partial class Accounts
{
    private const string SessionFile = "session";
    private static readonly TimeSpan TokenLife = TimeSpan.FromHours(1);

    private readonly Cloud _cloud;

    internal Accounts(Cloud cloud, SqliteConnection connection)
    {
        _cloud = cloud;
        AccountStore.Create(connection);
        if (DeviceFile.Read(cloud.Options.DeviceFolder, SessionFile) is { Length: > 0 } uid)
            CurrentUser = connection.Find(uid);
    }

    /// After each sign-in, sign-out and change of the user.
    public event Action? StateChanged;

    public CloudUser? CurrentUser { get; private set; }

    private long Now => _cloud.Options.Time.GetUtcNow().ToUnixTimeMilliseconds();

    public Task<CloudUser> SignInAnonymouslyAsync() => Run(connection =>
    {
        var uid = Secrets.New(15);
        connection.Add(uid, Now);
        return SignIn(connection, uid);
    });

    /// With a token that the function "authentication_getToken" has issued. It works once.
    public Task<CloudUser> SignInWithCustomTokenAsync(string token) => Run(connection =>
    {
        if (connection.TakeCode("token", token, Now) is not { } found)
            throw new CloudException(CloudError.PermissionDenied, "The custom token is not valid or has expired.");
        connection.Add(found.Uid, Now);
        return SignIn(connection, found.Uid);
    });

    public Task<CloudUser> CreateUserAsync(EmailCredential credential) => Run(connection =>
    {
        Check(credential);
        if (connection.UidOf(credential.Email) is not null)
            throw new CloudException(CloudError.EmailInUse, "The email address is already in use by another account.");
        var uid = Secrets.New(15);
        connection.Add(uid, Now);
        SetCredential(connection, uid, credential);
        return SignIn(connection, uid);
    });

    public Task<CloudUser> SignInAsync(EmailCredential credential) =>
        Run(connection => SignIn(connection, Verify(connection, credential)));

    /// Adds the credential to the account that is signed in. Its uid stays, and with it the progress.
    public Task<CloudUser> LinkAsync(EmailCredential credential) => Run(connection =>
    {
        var user = Required();
        Check(credential);
        if (connection.UidOf(credential.Email) is { } owner && owner != user.Uid)
            throw new CredentialInUseException(credential);
        SetCredential(connection, user.Uid, credential);
        return Refresh(connection, user.Uid)!;
    });

    public Task<CloudUser> ReauthenticateAsync(EmailCredential credential) => Run(connection =>
        Verify(connection, credential) == Required().Uid
            ? CurrentUser!
            : throw new CloudException(CloudError.WrongPassword, "The supplied credentials do not correspond to the previously signed in user."));

    public Task<IReadOnlyList<string>> ProvidersOfAsync(string email) => Run<IReadOnlyList<string>>(connection =>
        connection.UidOf(email) is { } uid ? connection.Find(uid)!.Providers : []);

    /// Proves to the web services who is asking.
    public Task<string> GetTokenAsync() => Run(connection =>
        connection.IssueCode("identity", Required().Uid, null, Now + (long)TokenLife.TotalMilliseconds));

    public Task SignOutAsync() => _cloud.Run(connection => Refresh(connection, null));

    /// The account with all its nodes.
    public Task DeleteAsync() => Run(connection =>
    {
        var uid = Required().Uid;
        foreach (var database in (Database[])[_cloud.Database, _cloud.Workflows])
            _cloud.Nodes.DeleteUser(database.Name, uid);
        connection.Run("DELETE FROM codes WHERE uid = $1", uid);
        connection.Run("DELETE FROM accounts WHERE uid = $1", uid);
        return Refresh(connection, null);
    });

    /// A token for a uid: a new one, one that nobody has, the caller's own, or one that comes with the secret of the
    /// device that made it. Never for any other account.
    internal string IssueToken(SqliteConnection connection, string? uid, string? deviceSecret)
    {
        uid = string.IsNullOrEmpty(uid) ? Secrets.New(15) : uid;
        var digest = deviceSecret is { Length: > 0 } ? Secrets.Digest(deviceSecret) : null;
        if (connection.Find(uid) is not null && uid != CurrentUser?.Uid)
        {
            var bound = (string?)connection.Read("SELECT device_secret FROM accounts WHERE uid = $1", uid);
            if (bound is null || bound != digest)
                throw new CloudException(CloudError.PermissionDenied, "This account can't be opened from here.");
        }

        connection.Add(uid, Now);
        if (digest is not null)
            connection.Run("UPDATE accounts SET device_secret = $2 WHERE uid = $1 AND device_secret IS NULL", uid, digest);
        return connection.IssueCode("token", uid, null, Now + (long)TokenLife.TotalMilliseconds);
    }

    private Task<T> Run<T>(Func<SqliteConnection, T> call) =>
        _cloud.IsOffline
            ? Task.FromException<T>(new CloudException(CloudError.Network, "A network error has occurred."))
            : _cloud.Run(call);

    private CloudUser Required() =>
        CurrentUser ?? throw new CloudException(CloudError.PermissionDenied, "Nobody is signed in.");

    private CloudUser SignIn(SqliteConnection connection, string uid)
    {
        connection.Run("UPDATE accounts SET signed_in = $2 WHERE uid = $1", uid, Now);
        return Refresh(connection, uid)!;
    }

    private CloudUser? Refresh(SqliteConnection connection, string? uid)
    {
        var user = uid is null ? null : connection.Find(uid);
        DeviceFile.Write(_cloud.Options.DeviceFolder, SessionFile, user?.Uid ?? "");
        CurrentUser = user;
        _cloud.Post(() => StateChanged?.Invoke());
        return user;
    }

    private static string Verify(SqliteConnection connection, EmailCredential credential)
    {
        var uid = connection.UidOf(credential.Email);
        var hash = uid is null ? null : (string?)connection.Read("SELECT password FROM accounts WHERE uid = $1", uid);
        if (hash is null)
            throw new CloudException(
                CloudError.NotFound, "There is no user record corresponding to this identifier. The user may have been deleted.");
        if (!Secrets.IsPassword(credential.Password, hash))
            throw new CloudException(CloudError.WrongPassword, "The password is invalid or the user does not have a password.");
        return uid!;
    }

    private static void SetCredential(SqliteConnection connection, string uid, EmailCredential credential) =>
        connection.Run(
            "UPDATE accounts SET email = $2, password = $3 WHERE uid = $1", uid, credential.Email,
            Secrets.HashPassword(credential.Password));

    private static void Check(EmailCredential credential)
    {
        if (!MailAddress.TryCreate(credential.Email, out _))
            throw new CloudException(CloudError.InvalidEmail, "The email address is badly formatted.");
        if (credential.Password.Length < 6)
            throw new CloudException(CloudError.WeakPassword, "The given password is invalid.");
    }
}
