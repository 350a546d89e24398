using System.Runtime.CompilerServices;

namespace Backend;

/// The credential belongs to another account, which one can sign in to with it.
public sealed class CredentialInUseException(string message, EmailCredential credential)
    : CloudException(CloudError.CredentialInUse, message)
{
    public EmailCredential Credential => credential;
}

/// Signing in and out, and the accounts themselves. The user who is signed in stays so over a restart.
public sealed partial class Accounts
{
    private const string InUse = "The email address is already in use by another account.";

    private readonly Cloud _cloud;
    private readonly AccountStore _store;
    private readonly CodeStore _codes;
    private readonly DeviceSession _session;
    private readonly Mailboxes _mailboxes;
    private readonly Passwords _passwords;
    private volatile CloudUser? _user;

    internal Accounts(Cloud cloud, CloudFile file)
    {
        (_cloud, _store, _codes) = (cloud, new AccountStore(file), new CodeStore(file, cloud.Options.Time));
        Tokens = new Tokens(cloud, _store, _codes);
        _session = new DeviceSession(_codes, cloud.Options.DeviceFolder);
        _mailboxes = new Mailboxes(file, Path.GetFullPath(cloud.Outbox.Folder));
        _passwords = new Passwords(_store, file, cloud.Options.Time);
        if (_session.Uid is not { } uid)
            return;
        _user = _store.Find(uid);
        // The device's folder may have moved since the last start.
        _mailboxes.Add(uid, Now);
    }

    /// After each sign-in, sign-out and change of the user.
    public event Action? StateChanged;

    public CloudUser? CurrentUser => _user;

    internal Tokens Tokens { get; }

    internal static CloudException NoSuchUser => new(
        CloudError.NotFound,
        "There is no user record corresponding to this identifier. The user may have been deleted.");

    private long Now => _cloud.Options.Time.GetUtcNow().ToUnixTimeMilliseconds();

    public Task<CloudUser> SignInAnonymouslyAsync() => Enter(NewAccount);

    /// With a token that the function "authentication_getToken" has issued. It works once.
    public Task<CloudUser> SignInWithCustomTokenAsync(string token) => Enter(() =>
        _codes.Take(CodeKind.SignIn, token)?.Uid ??
            throw new CloudException(CloudError.PermissionDenied, "Login failed: the token is wrong or has expired."));

    public async Task<CloudUser> CreateUserAsync(EmailCredential credential)
    {
        var hash = await Passwords.HashAsync(credential);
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
        var confirm = await VerifyAsync(credential);
        return await Enter(confirm);
    }

    /// Adds the credential to the account that is signed in. Its uid stays, and with it the progress.
    public async Task<CloudUser> LinkAsync(EmailCredential credential)
    {
        var hash = await Passwords.HashAsync(credential);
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
        try
        {
            var uid = await Run(await VerifyAsync(credential));
            return CurrentUser is { } user && user.Uid == uid ? user : throw Passwords.Mistyped;
        }
        catch (CloudException error) when (error.Code == CloudError.WrongPassword)
        {
            throw Passwords.Mistyped;
        }
    }

    /// Only for whoever knows the present password. Every other device has to sign in anew.
    public async Task ChangePasswordAsync(EmailCredential present, string password)
    {
        var hash = await Passwords.HashAsync(password);
        var user = await ReauthenticateAsync(present);
        await ReplacePassword(() => user.Uid, hash);
    }

    /// What the user is called, here and on diplomas.
    public Task SetNameAsync(string name) => Run(() =>
    {
        _store.SetName(Required().Uid, name);
        return true;
    });

    public Task<IReadOnlyList<string>> ProvidersOfAsync(string email) =>
        Run(() => _store.UidOf(email) is { } uid ? _store.Find(uid)?.Providers ?? [] : []);

    /// Proves to the web services who is asking.
    public Task<string> GetTokenAsync() => Run(() => Tokens.Issue(CodeKind.Identity, Required().Uid));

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
        _passwords.ForgetTries(uid);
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
            var user = _store.Find(uid) ?? throw NoSuchUser;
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
        _codes.DeleteAll(user.Uid, _cloud.Device);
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

    /// What is left to do once the password was right: it gives the uid that the credential belongs to.
    private async Task<Func<string>> VerifyAsync(EmailCredential credential, [CallerMemberName] string name = "")
    {
        var (uid, hash) = await Run(() => _passwords.Begin(credential), name);
        await Passwords.CheckAsync(credential, hash);
        return () => _passwords.Confirm(uid, hash);
    }
}
