namespace Backend;

/// Signing in and out, and the accounts themselves. Each call is named like the one of <see cref="Backend.Accounts"/>
/// that makes it.
internal sealed partial class AccountService
{
    private const string InUse = "The email address is already in use by another account.";

    private readonly CloudCore _cloud;
    private readonly AccountStore _store;
    private readonly CodeStore _codes;
    private readonly Mailboxes _mailboxes;
    private readonly Passwords _passwords;
    private readonly Tokens _tokens;

    public AccountService(CloudCore cloud)
    {
        _cloud = cloud;
        _store = new AccountStore(cloud.Store, uid => cloud.Commits.Add(AccountStore.Name, [new([uid], null)]));
        _codes = new CodeStore(cloud.Store, cloud.Options.Time);
        _mailboxes = new Mailboxes(cloud.Store);
        _passwords = new Passwords(_store, cloud.Store, cloud.Options.Time);
        _tokens = new Tokens(cloud, _store, _codes);

        cloud.Add("greet", Greet);
        cloud.Add(nameof(Accounts.SignInAnonymouslyAsync), (caller, _) => SignIn(caller, NewAccount));
        // With a token that the function "authentication_getToken" has issued. It works once.
        cloud.Add(nameof(Accounts.SignInWithCustomTokenAsync), (caller, call) => SignIn(caller, () =>
            _codes.Take(CodeKind.SignIn, call.Text("token"))?.Uid ??
                throw new CloudException(CloudError.PermissionDenied, "Login failed: the token is wrong or has expired.")));
        cloud.AddSlow(nameof(Accounts.CreateUserAsync), CreateUserAsync);
        cloud.AddSlow(nameof(Accounts.SignInAsync), async (caller, call) =>
            SignIn(caller, await VerifyAsync(caller, Credential(call))));
        cloud.AddSlow(nameof(Accounts.LinkAsync), LinkAsync);
        cloud.AddSlow(nameof(Accounts.ReauthenticateAsync), async (caller, call) =>
            (await ReauthenticateAsync(caller, call)).ToData());
        // Only for whoever knows the present password. Every other device has to sign in anew.
        cloud.AddSlow(nameof(Accounts.ChangePasswordAsync), async (caller, call) =>
        {
            var hash = await Passwords.HashAsync(call.Text("new"));
            var user = await ReauthenticateAsync(caller, call);
            return ReplacePassword(caller, () => user.Uid, hash);
        });
        Add(nameof(Accounts.SetNameAsync), (caller, call) =>
        {
            _store.SetName(Required(caller).Uid, call.Text("name"));
            return null;
        });
        Add(nameof(Accounts.ProvidersOfAsync), (_, call) =>
            _store.UidOf(call.Text("email")) is { } uid ? _store.Find(uid)?.Providers.ToList<object?>() : null);
        // Proves to the web services who is asking.
        Add(nameof(Accounts.GetTokenAsync), (caller, _) =>
            _tokens.Issue(caller, CodeKind.Identity, Required(caller).Uid));
        cloud.Add(nameof(Accounts.SignOutAsync), SignOut);
        cloud.Add(nameof(Accounts.DeleteAsync), Delete);
        AddMails();

        Add("authentication_getToken", (caller, call) => CallData.Of(
            ("token", _tokens.IssueSignIn(caller, call.Text("uid"), call.Text("secret")))));
        // Knowing a device must not be enough to learn whose it is.
        Add("authentication_getUserIdForDevice", static (_, _) =>
            throw new CloudException(CloudError.PermissionDenied, "Users can't be looked up by device."));
    }

    public static CloudException NoSuchUser => new(
        CloudError.NotFound,
        "There is no user record corresponding to this identifier. The user may have been deleted.");

    private long Now => _cloud.Now;

    /// Whom an identity token stands for.
    public Task<string?> UidOfAsync(string token) =>
        _cloud.RunAsync(() => _codes.Find(CodeKind.Identity, token)?.Uid);

    /// These accounts have changed, or their sessions have ended.
    public void Hear(IReadOnlyList<NodeWrite> accounts)
    {
        foreach (var caller in _cloud.Callers.Where(c => accounts.Any(a => a.Path[0] == c.Uid)).ToList())
            CheckAnew(caller);
    }

    public void HearAnew()
    {
        foreach (var caller in _cloud.Callers.ToList())
            CheckAnew(caller);
    }

    /// Another device may have changed or deleted the account, or ended this session with a new password. That it has
    /// signed in there concerns nobody here.
    private void CheckAnew(Caller caller)
    {
        if (caller.User is not { } user)
            return;
        var now = UserOf(caller.Session);
        if (now?.Uid == user.Uid && now with { LastSignInMilliseconds = user.LastSignInMilliseconds } == user)
            return;
        Become(caller, now);
        caller.Tell(Accounts.UserChanged, now?.ToData());
    }

    private void Become(Caller caller, CloudUser? user)
    {
        caller.User = user;
        CheckListeners(caller);
    }

    /// Who listens to what this user may not read hears so.
    private void CheckListeners(Caller caller)
    {
        _cloud.Database.CheckAnew(caller);
        _cloud.Workflows.CheckAnew(caller);
    }

    /// In one piece, so that no other device comes in between.
    private void Add(string name, Func<Caller, CallData, object?> answer) =>
        _cloud.Add(name, (caller, call) => _cloud.Commit(() => answer(caller, call)));

    /// A device has connected, and shows what has kept its user signed in.
    private object? Greet(Caller caller, CallData call)
    {
        caller.Token = Secrets.Digest(call.Text("secret"));
        caller.Journal = Secrets.Digest(call.Text("journal"));
        _cloud.Messages.Enter(caller);
        caller.Session = call.Text("session");
        caller.User = UserOf(caller.Session);
        // The device's folder may have moved since the last start.
        if (caller.Uid is { } uid)
            _mailboxes.Add(uid, caller.Outbox, Now);
        return caller.User?.ToData();
    }

    private SortedDictionary<string, object> SignIn(Caller caller, Func<string> findUid)
    {
        CommitAs(caller, () =>
        {
            var uid = findUid();
            _store.SetSignedIn(uid, Now);
            var user = _store.Find(uid) ?? throw NoSuchUser;
            if (caller.User is { } other && other.Uid != uid)
                LetGo(caller, other.Uid);
            _mailboxes.Add(uid, caller.Outbox, Now);
            Renew(caller, uid);
            return caller.User = user;
        });
        CheckListeners(caller);
        return Signed(caller);
    }

    /// A change of who the caller is. If it fails, they stay who they were.
    private void CommitAs<T>(Caller caller, Func<T> change)
    {
        var before = (caller.User, caller.Session);
        try
        {
            _cloud.Commit(change);
        }
        catch
        {
            (caller.User, caller.Session) = before;
            throw;
        }
    }

    private async Task<object?> CreateUserAsync(Caller caller, CallData call)
    {
        var credential = Credential(call);
        var hash = await Passwords.HashAsync(credential);
        return SignIn(caller, () =>
        {
            if (_store.UidOf(credential.Email) is not null)
                throw new CloudException(CloudError.EmailInUse, InUse);
            var uid = NewAccount();
            _store.SetEmail(uid, credential.Email, isVerified: false);
            _store.SetPassword(uid, hash);
            return uid;
        });
    }

    /// Adds the credential to the account that is signed in. Its uid stays, and with it the progress.
    private async Task<object?> LinkAsync(Caller caller, CallData call)
    {
        var credential = Credential(call);
        var hash = await Passwords.HashAsync(credential);
        return _cloud.Commit(() =>
        {
            var user = Required(caller);
            if (user.HasPassword)
                throw new CloudException(
                    CloudError.ProviderAlreadyLinked,
                    "The account has a password already. [ERROR_PROVIDER_ALREADY_LINKED]");
            if (_store.UidOf(credential.Email) is { } owner && owner != user.Uid)
                throw new CloudException(CloudError.CredentialInUse, InUse);
            _store.SetEmail(user.Uid, credential.Email, isVerified: false);
            _store.SetPassword(user.Uid, hash);
            return (_store.Find(user.Uid) ?? user).ToData();
        });
    }

    /// The session says whose device it was: it may have connected again since.
    private object? SignOut(Caller caller, CallData call)
    {
        var session = call.Text("session");
        _cloud.Commit(() =>
        {
            if (_codes.Take(CodeKind.Session, session) is { } known)
                LetGo(caller, known.Uid);
            return true;
        });
        if (caller.Session == session)
            End(caller);
        return null;
    }

    /// The account with all its nodes.
    private object? Delete(Caller caller, CallData call)
    {
        _cloud.Commit(() =>
        {
            var uid = Required(caller).Uid;
            _cloud.Database.RemoveOwned(uid);
            _cloud.Workflows.RemoveOwned(uid);
            _codes.DeleteAll(uid);
            _mailboxes.DeleteAll(uid);
            _passwords.ForgetTries(uid);
            _store.Delete(uid);
            _cloud.Forget();
            return true;
        });
        End(caller);
        return null;
    }

    private void End(Caller caller)
    {
        caller.Session = "";
        Become(caller, null);
    }

    /// This device no longer stands for the user.
    private void LetGo(Caller caller, string uid)
    {
        _store.ReleaseDevice(uid);
        _mailboxes.Remove(uid, caller.Outbox);
        _codes.DeleteAll(uid, caller.Token);
    }

    /// A new code keeps this user signed in; the one before works no more.
    private void Renew(Caller caller, string uid)
    {
        if (caller.Session.Length > 0)
            _codes.Take(CodeKind.Session, caller.Session);
        caller.Session = _codes.Issue(CodeKind.Session, uid, TimeSpan.FromDays(3650));
    }

    private CloudUser? UserOf(string session) =>
        session.Length > 0 && _codes.Find(CodeKind.Session, session) is { } known ? _store.Find(known.Uid) : null;

    private string NewAccount()
    {
        var uid = Secrets.New(15);
        _store.Add(uid, Now);
        return uid;
    }

    private async Task<CloudUser> ReauthenticateAsync(Caller caller, CallData call)
    {
        try
        {
            var confirm = await VerifyAsync(caller, Credential(call));
            return caller.User is { } user && _cloud.Commit(confirm) == user.Uid ? user : throw Passwords.Mistyped;
        }
        catch (CloudException error) when (error.Code == CloudError.WrongPassword)
        {
            throw Passwords.Mistyped;
        }
    }

    /// Whoever else was signed in, or has a key or a code, is locked out.
    private object ReplacePassword(Caller caller, Func<string> findUid, string hash)
    {
        CommitAs(caller, () =>
        {
            var uid = findUid();
            _store.SetPassword(uid, hash);
            _store.ReleaseDevice(uid);
            _passwords.ForgetTries(uid);
            _codes.DeleteAll(uid);
            if (caller.Uid == uid)
                Renew(caller, uid);
            return true;
        });
        return Signed(caller);
    }

    /// What is left to do once the password was right: it gives the uid that the credential belongs to.
    private async Task<Func<string>> VerifyAsync(Caller caller, EmailCredential credential)
    {
        var (found, hash) = _cloud.Commit(() => _passwords.Begin(credential, caller.Address));
        var uid = found ?? throw new CloudException(
            CloudError.NotFound, "The account you tried to log in to does not exist.");
        await Passwords.CheckAsync(credential, hash);
        return () => _passwords.Confirm(uid, hash);
    }

    private static CloudUser Required(Caller caller) =>
        caller.User ?? throw new CloudException(CloudError.PermissionDenied, "Nobody is signed in.");

    private static EmailCredential Credential(CallData call) => new(call.Text("email"), call.Text("password"));

    private static SortedDictionary<string, object> Signed(Caller caller) =>
        CallData.Of(("user", caller.User?.ToData()), ("session", caller.Session));
}
