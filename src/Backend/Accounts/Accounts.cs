using System.Runtime.CompilerServices;

namespace Backend;

/// Signing in and out, and the accounts themselves. The user who is signed in stays so over a restart.
public sealed partial class Accounts
{
    private const string InUse = "The email address is already in use by another account.";
    private const string NoSuchUser =
        "There is no user record corresponding to this identifier. The user may have been deleted.";
    private const string WrongPassword = "The password is invalid or the user does not have a password.";
    private const int ShortestPassword = 6;
    private static readonly TimeSpan TokenLife = TimeSpan.FromHours(1);

    private readonly Cloud _cloud;
    private readonly AccountStore _store;
    private readonly CodeStore _codes;
    private readonly DeviceSession _session;
    private readonly Mailboxes _mailboxes;
    private readonly PasswordTries _tries;
    private volatile CloudUser? _user;

    internal Accounts(Cloud cloud, CloudFile file)
    {
        (_cloud, _store, _codes) = (cloud, new AccountStore(file), new CodeStore(file, cloud.Options.Time));
        _session = new DeviceSession(_codes, cloud.Options.DeviceFolder);
        _mailboxes = new Mailboxes(file, Path.GetFullPath(cloud.Outbox.Folder));
        _tries = new PasswordTries(file, cloud.Options.Time);
        if (_session.Uid is { } uid)
            _user = _store.Find(uid);
    }

    /// After each sign-in, sign-out and change of the user.
    public event Action? StateChanged;

    public CloudUser? CurrentUser => _user;

    private long Now => _cloud.Options.Time.GetUtcNow().ToUnixTimeMilliseconds();

    public Task<CloudUser> SignInAnonymouslyAsync() => Enter(NewAccount);

    /// With a token that the function "authentication_getToken" has issued. It works once.
    public Task<CloudUser> SignInWithCustomTokenAsync(string token) => Enter(() =>
        _codes.Take(CodeKind.SignIn, token)?.Uid ??
            throw new CloudException(CloudError.PermissionDenied, "The custom token is not valid or has expired."));

    public async Task<CloudUser> CreateUserAsync(EmailCredential credential)
    {
        var hash = await HashAsync(credential);
        return await Enter(() =>
        {
            if (_store.UidOf(credential.Email) is not null)
                throw new CloudException(CloudError.EmailInUse, InUse);
            var uid = NewAccount();
            _store.SetEmail(uid, credential.Email, isVerified: false);
            _store.SetPassword(uid, hash);
            return uid;
        });
    }

    public async Task<CloudUser> SignInAsync(EmailCredential credential)
    {
        var uid = await VerifyAsync(credential);
        return await Enter(() => uid);
    }

    /// Adds the credential to the account that is signed in. Its uid stays, and with it the progress.
    public async Task<CloudUser> LinkAsync(EmailCredential credential)
    {
        var hash = await HashAsync(credential);
        return await Run(() =>
        {
            var user = Required();
            if (user.HasPassword)
                throw new CloudException(
                    CloudError.ProviderAlreadyLinked,
                    "The account has a password already. [ERROR_PROVIDER_ALREADY_LINKED]");
            if (_store.UidOf(credential.Email) is { } owner && owner != user.Uid)
                throw new CredentialInUseException(InUse, credential);
            _store.SetEmail(user.Uid, credential.Email, isVerified: false);
            _store.SetPassword(user.Uid, hash);
            return _store.Find(user.Uid) ?? user;
        });
    }

    public async Task<CloudUser> ReauthenticateAsync(EmailCredential credential)
    {
        var uid = await VerifyAsync(credential);
        return CurrentUser is { } user && user.Uid == uid
            ? user
            : throw new CloudException(CloudError.WrongPassword, WrongPassword);
    }

    public Task<IReadOnlyList<string>> ProvidersOfAsync(string email) =>
        Run(() => _store.UidOf(email) is { } uid ? _store.Find(uid)?.Providers ?? [] : []);

    /// Proves to the web services who is asking.
    public Task<string> GetTokenAsync() => Run(() => _codes.Issue(CodeKind.Identity, Required().Uid, TokenLife));

    public Task SignOutAsync() => _cloud.Ask(nameof(SignOutAsync), Offline.Works, () => Leave(() =>
    {
        if (_user is { } user)
            LetGo(user);
    }));

    /// The account with all its nodes.
    public Task DeleteAsync() => _cloud.Ask(nameof(DeleteAsync), Offline.Fails, () => Leave(() =>
    {
        var uid = Required().Uid;
        foreach (var database in (Database[])[_cloud.Database, _cloud.Workflows])
            database.RemoveOwned(uid);
        _codes.DeleteAll(uid);
        _mailboxes.DeleteAll(uid);
        _tries.Forget(uid);
        _store.Delete(uid);
        _cloud.Forget();
    }));

    /// Another device may have changed or deleted the account, or ended this session with a new password. That it has
    /// signed in there concerns nobody here.
    internal void CatchUp()
    {
        if (_user is not { } user)
            return;
        var now = _session.Uid == user.Uid ? _store.Find(user.Uid) : null;
        if (now is null || now with { LastSignInMilliseconds = user.LastSignInMilliseconds } != user)
            Become(now);
    }

    /// Whom an identity token stands for.
    internal Task<string?> UidOfAsync(string token) =>
        _cloud.Ask(nameof(UidOfAsync), Offline.Fails, () => _codes.Find(CodeKind.Identity, token)?.Uid);

    /// A token for a uid: a new one, one that nobody has, the caller's own, or one that comes with the secret of the
    /// device that made it. Never for any other account.
    internal string IssueToken(string uid, string deviceSecret)
    {
        var digest = deviceSecret.Length > 0 ? Secrets.Digest(deviceSecret) : null;
        if (uid.Length == 0)
            uid = Secrets.New(15);
        Access.CheckFree(uid);
        if (_store.WasDeleted(uid))
            throw new CloudException(CloudError.PermissionDenied, "This account was deleted.");
        var known = _store.Find(uid);
        if (known is not null && uid != CurrentUser?.Uid &&
            (digest is null || digest != _store.DeviceOf(uid)))
            throw new CloudException(CloudError.PermissionDenied, "This account can't be opened from here.");

        _store.Add(uid, Now);
        // An account with a password may be a guest here.
        if (digest is not null && known is not { HasPassword: true })
            _store.BindDevice(uid, digest);
        return _codes.Issue(CodeKind.SignIn, uid, TokenLife);
    }

    /// In one piece, so that no other device comes in between.
    private Task<T> Run<T>(Func<T> call, [CallerMemberName] string name = "") => _cloud.Ask(name, Offline.Fails, () =>
    {
        var result = _cloud.Commit(call);
        CatchUp();
        return result;
    });

    private Task<CloudUser> Enter(Func<string> findUid, [CallerMemberName] string name = "")
    {
        return _cloud.Ask(name, Offline.Fails, () =>
        {
            var (user, session) = _cloud.Commit(Begin);
            _session.Keep(session);
            Become(user);
            return user;
        });

        (CloudUser, string) Begin()
        {
            var uid = findUid();
            _store.SetSignedIn(uid, Now);
            var user = _store.Find(uid) ?? throw new CloudException(CloudError.NotFound, NoSuchUser);
            if (_user is { } before && before.Uid != uid)
                LetGo(before);
            _mailboxes.Add(uid, Now);
            return (user, _session.Renew(uid));
        }
    }

    private bool Leave(Action also)
    {
        _cloud.Commit(() =>
        {
            also();
            _session.End();
            return true;
        });
        _session.Keep("");
        Become(null);
        return true;
    }

    /// This device no longer stands for the user.
    private void LetGo(CloudUser user)
    {
        _store.ReleaseDevice(user.Uid);
        _mailboxes.Remove(user.Uid);
    }

    private void Become(CloudUser? user)
    {
        if (user is null && _user is null)
            return;
        _user = user;
        _cloud.Post(() => StateChanged?.Invoke());
        // Who listens to what this user may not read hears so, unless they have stopped by then.
        _cloud.Database.Show();
        _cloud.Workflows.Show();
    }

    private CloudUser Required() =>
        _user ?? throw new CloudException(CloudError.PermissionDenied, "Nobody is signed in.");

    private string NewAccount()
    {
        var uid = Secrets.New(15);
        _store.Add(uid, Now);
        return uid;
    }

    /// The uid that the credential belongs to. Passwords are slow to check on purpose, so nobody waits for it.
    private async Task<string> VerifyAsync(EmailCredential credential, [CallerMemberName] string name = "")
    {
        if (credential.Email.Length == 0 || credential.Password.Length == 0)
            throw new CloudException(CloudError.InvalidArgument, "Empty email or password are not allowed.");
        Outbox.Check(credential.Email);
        var (uid, hash) = await Run(
            () =>
            {
                var found = _store.UidOf(credential.Email) ?? throw new CloudException(CloudError.NotFound, NoSuchUser);
                _tries.Begin(found);
                return (found, _store.PasswordOf(found));
            }, name);
        if (hash is null || !await Task.Run(() => Secrets.IsPassword(credential.Password, hash)))
            throw new CloudException(CloudError.WrongPassword, WrongPassword);
        await Run(() =>
        {
            _tries.Forget(uid);
            return true;
        }, name);
        return uid;
    }

    private static Task<string> HashAsync(EmailCredential credential)
    {
        Outbox.Check(credential.Email);
        return HashAsync(credential.Password);
    }

    private static Task<string> HashAsync(string password) => password.Length < ShortestPassword
        ? throw new CloudException(
            CloudError.WeakPassword, $"Please choose a password of at least {ShortestPassword} characters.")
        : Task.Run(() => Secrets.HashPassword(password));
}
