namespace Backend;

/// <summary>Signing in, and the accounts themselves. Each call is named like the one of <see cref="Backend.Accounts"/>
/// that makes it.</summary>
internal sealed partial class AccountService
{
    /// <summary>Characters. Each of somebody's devices is told it, and each connection keeps it.</summary>
    private const int LongestName = 1000;

    private const string InUse = "The email address is already in use by another account.";

    private readonly CloudCore _cloud;
    private readonly AccountStore _store;
    private readonly CodeStore _codes;
    private readonly Mailboxes _mailboxes;
    private readonly Passwords _passwords;
    private readonly Tokens _tokens;
    private readonly Departures _departures;

    public AccountService(CloudCore cloud)
    {
        _cloud = cloud;
        _store = new AccountStore(cloud.Store, uid => cloud.Commits.Add(AccountStore.Name, [new([uid], null)]));
        _codes = new CodeStore(cloud.Store, cloud.Options.Time);
        _mailboxes = new Mailboxes(cloud.Store);
        Sessions = new Sessions(cloud, _store, _codes, _mailboxes);
        _passwords = new Passwords(_store, Sessions, cloud.Store, cloud.Options);
        _tokens = new Tokens(cloud, _store, _codes, Sessions);
        _departures = new Departures(cloud, _store);

        cloud.Add(nameof(Accounts.SignInAnonymouslyAsync), (caller, _) => Sessions.SignIn(caller, () =>
        {
            cloud.DiskQuota.CountAccount(caller);
            return NewAccount();
        }));
        // With a token that the function "authentication_getToken" has issued. It works once.
        cloud.Add(nameof(Accounts.SignInWithCustomTokenAsync), (caller, call) => Sessions.SignIn(caller, () =>
            _codes.Take(CodeKind.SignIn, call.Text("token"))?.Uid ??
                throw new CloudException(
                    CloudError.PermissionDenied, "Login failed: the token is wrong or has expired.")));
        cloud.AddSlow(nameof(Accounts.CreateUserAsync), CreateUserAsync);
        cloud.AddSlow(nameof(Accounts.SignInAsync), SignInAsync);
        cloud.AddSlow(nameof(Accounts.LinkAsync), LinkAsync);
        cloud.AddSlow(nameof(Accounts.ReauthenticateAsync), async (caller, call) =>
            cloud.Commit(await ProveAsync(caller, call)).ToData());
        // Only for whoever knows the present password. Every other device has to sign in anew.
        cloud.AddSlow(nameof(Accounts.ChangePasswordAsync), async (caller, call) =>
        {
            Passwords.CheckStrength(call.Text("new"));
            // First the proof: a hash takes long, and anybody could ask for one.
            var confirm = await ProveAsync(caller, call);
            var hash = await _passwords.HashAsync(call.Text("new"), caller);
            return ReplacePassword(caller, () => confirm().Uid, hash);
        });
        Add(nameof(Accounts.SetNameAsync), (caller, call) =>
        {
            var name = call.Text("name");
            if (name.Length > LongestName)
                throw new CloudException(CloudError.InvalidArgument, "That name is too long.");
            _store.SetName(Required(caller).Uid, name);
            return null;
        });
        Add(nameof(Accounts.ProvidersOfAsync), (caller, call) =>
        {
            var uid = _store.UidOf(call.Text("email"));
            _passwords.CountFrom(caller, uid);
            return uid is null ? null : _store.Find(uid)?.Providers.ToList<object?>();
        });
        Add(nameof(Accounts.IsKnownAsync), (_, call) =>
            _store.Find(call.Text("uid")) is not null || _store.WasDeleted(call.Text("uid")));
        // Proves to the web services who is asking.
        Add(nameof(Accounts.GetTokenAsync), (caller, _) =>
            _tokens.Issue(caller, CodeKind.Identity, Required(caller).Uid));
        cloud.AddSlow(nameof(Accounts.DeleteAsync), (caller, _) => DeleteAsync(caller, Required(caller).Uid));
        // The session proves who asks: by now somebody else may be signed in there. Asked again, it finds nobody.
        cloud.AddSlow(nameof(Accounts.DeleteAndSignOutAsync), async (caller, call) =>
            Sessions.UserOf(call.Text("session")) is { } user ? await DeleteAsync(caller, user.Uid) : null);
        AddMails();

        Add("authentication_getToken", (caller, call) => CallData.Of(
            ("token", _tokens.IssueSignIn(caller, call.Text("uid"), call.Text("secret")))));
        // For whoever is signed in there, so that what is asked proves nothing to anybody else.
        Add(nameof(Accounts.ChangeSecretAsync), (caller, call) =>
        {
            _store.ChangeDevice(Required(caller).Uid, call.Text("former"), Secrets.Digest(call.Text("secret")));
            return null;
        });
        // Knowing a device must not be enough to learn whose it is: only the device itself may ask.
        Add("authentication_getUserIdForDevice", (caller, call) => call.Text("did") == caller.Token
            ? CallData.Of(("uid", Sessions.LastUidOn(caller)))
            : throw new CloudException(CloudError.PermissionDenied, "Users can't be looked up by device."));
    }

    public static CloudException NoSuchUser => new(
        CloudError.NotFound,
        "There is no user record corresponding to this identifier. The user may have been deleted.");

    public Sessions Sessions { get; }

    /// <summary>What could not be finished when it was asked for.</summary>
    public void GoOn() => _departures.GoOn();

    /// <summary>Whom an identity token stands for.</summary>
    public Task<string?> UidOfAsync(string token) =>
        _cloud.RunAsync(() => _codes.Find(CodeKind.Identity, token)?.Uid);

    /// <summary>In one piece, so that no other device comes in between.</summary>
    private void Add(string name, Func<Caller, CallData, object?> answer) =>
        _cloud.Add(name, (caller, call) => _cloud.Commit(() => answer(caller, call)));

    private async Task<object?> SignInAsync(Caller caller, CallData call)
    {
        var confirm = await VerifyAsync(caller, Credential(call));
        var former = caller.User;
        // Nobody can come back to an account without a password once its device has left it. A copy of the device's
        // folder may go on with it on another computer.
        var isOver = former is { HasPassword: false } && !_codes.HasOther(CodeKind.Session, former.Uid, caller.Token);
        var signed = Sessions.SignIn(caller, () =>
        {
            var uid = confirm();
            isOver &= uid != former?.Uid;
            if (isOver)
                Leave(former!.Uid);
            return uid;
        });
        if (isOver)
            await _departures.FinishAsync(former!.Uid, caller.Address, isForgotten: false);
        return signed;
    }

    private async Task<object?> CreateUserAsync(Caller caller, CallData call)
    {
        var (credential, hash) = await BeginAsync(caller, call);
        return Sessions.SignIn(caller, () =>
        {
            if (_store.UidOf(credential.Email) is not null)
                throw new CloudException(CloudError.EmailInUse, InUse);
            var uid = NewAccount();
            _store.SetEmail(uid, credential.Email, isVerified: false);
            _store.SetPassword(uid, hash);
            return uid;
        });
    }

    /// <summary>Adds the credential to the account that is signed in. Its uid stays, and with it the
    /// progress.</summary>
    private async Task<object?> LinkAsync(Caller caller, CallData call)
    {
        var (credential, hash) = await BeginAsync(caller, call);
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

    /// <summary>Somebody chooses what they will sign in with.</summary>
    private async Task<(EmailCredential Credential, string Hash)> BeginAsync(Caller caller, CallData call)
    {
        CountFrom(caller);
        var credential = Credential(call);
        Outbox.Check(credential.Email);
        return (credential, await _passwords.HashAsync(credential.Password, caller));
    }

    /// <summary>Also where nothing else comes of it.</summary>
    private void CountFrom(Caller caller) => _cloud.Commit(() =>
    {
        _passwords.CountFrom(caller);
        return true;
    });

    /// <summary>The account with all its nodes.</summary>
    private async Task<object?> DeleteAsync(Caller caller, string uid)
    {
        var isCaller = caller.Uid == uid;
        Sessions.Commit(caller, () =>
        {
            Leave(uid);
            _store.Bar(uid);
            // Others who are signed in there are told so.
            return isCaller ? caller.User = null : caller.User;
        });
        if (isCaller)
            Sessions.End(caller);
        await _departures.FinishAsync(uid, caller.Address, isForgotten: true);
        return null;
    }

    private void Leave(string uid)
    {
        _codes.DeleteAll(uid);
        _mailboxes.DeleteAll(uid);
        _passwords.ForgetTries(uid);
        _store.Leave(uid);
    }

    private string NewAccount()
    {
        var uid = Secrets.New(15);
        _store.Add(uid, _cloud.Now);
        return uid;
    }

    /// <summary>Whoever is signed in knows their password. What is left to do gives the user.</summary>
    private async Task<Func<CloudUser>> ProveAsync(Caller caller, CallData call)
    {
        try
        {
            var confirm = await VerifyAsync(caller, Credential(call));
            return () => caller.User is { } user && confirm() == user.Uid ? user : throw Passwords.Mistyped;
        }
        catch (CloudException error) when (error.Code == CloudError.WrongPassword)
        {
            throw Passwords.Mistyped;
        }
    }

    /// <summary>Whoever else was signed in, or has a key or a code, is locked out.</summary>
    private object ReplacePassword(Caller caller, Func<string> findUid, string hash)
    {
        Sessions.Commit(caller, () =>
        {
            var uid = findUid();
            _store.SetPassword(uid, hash);
            _store.ReleaseDevice(uid);
            _passwords.ForgetTries(uid);
            _codes.EndAll(uid);
            if (caller.Uid == uid)
                Sessions.Renew(caller, uid);
            return true;
        });
        return Sessions.Signed(caller);
    }

    /// <summary>What is left to do once the password was right: it gives the uid that the credential belongs
    /// to.</summary>
    private async Task<Func<string>> VerifyAsync(Caller caller, EmailCredential credential)
    {
        var attempt = _cloud.Commit(() => _passwords.Begin(credential, caller));
        var renewed = await _passwords.CheckAsync(credential.Password, attempt, caller);
        return () => _passwords.Confirm(attempt, renewed);
    }

    private static CloudUser Required(Caller caller) =>
        caller.User ?? throw new CloudException(CloudError.PermissionDenied, "Nobody is signed in.");

    private static EmailCredential Credential(CallData call) => new(call.Text("email"), call.Text("password"));
}
