namespace Backend;

/// <summary>The cloud's side of <see cref="Backend.Accounts"/>: signs devices in, and creates, changes and deletes
/// accounts. Each call has the name of the method there that makes it.</summary>
internal sealed partial class AccountService
{
    /// <summary>The length limit of a user's name, which every connection of the account keeps in memory.</summary>
    private const int MaxNameLength = 1000;

    private const string EmailInUseMessage = "The email address is already in use by another account.";

    private readonly CloudCore _cloud;
    private readonly AccountStore _accounts;
    private readonly CodeStore _codes;
    private readonly MailboxStore _mailboxes;
    private readonly PasswordChecker _passwords;
    private readonly TokenIssuer _tokens;
    private readonly AccountRemoval _removals;
    private readonly NewAccountQueue _newAccounts;

    public AccountService(CloudCore cloud)
    {
        _cloud = cloud;
        _accounts =
            new AccountStore(cloud.Store, uid => cloud.Commits.Add(AccountStore.CommitTopic, [new([uid], null)]));
        _codes = new CodeStore(cloud.Store, cloud.Options.Time);
        _mailboxes = new MailboxStore(cloud.Store, cloud.Options.Location);
        Sessions = new Sessions(cloud, _accounts, _codes, _mailboxes);
        _passwords = new PasswordChecker(_accounts, Sessions, cloud.Store, cloud.Options);
        _tokens = new TokenIssuer(cloud, _accounts, _codes, Sessions);
        _removals = new AccountRemoval(cloud, _accounts);
        _newAccounts = new NewAccountQueue(cloud.DiskQuota);
        cloud.Cleanup.Add(_removals.Continue);
        cloud.Cleanup.AddTable("codes", "expires", () => cloud.Now / 1000);
        cloud.Cleanup.AddTable("tries", "last", () => cloud.Now / 1000 - PasswordChecker.MaxAgeSeconds);

        cloud.Calls.AddAsync(nameof(Accounts.SignInAnonymouslyAsync), async (caller, _) =>
        {
            await _newAccounts.WaitAsync(caller);
            return Sessions.SignIn(caller, () =>
            {
                cloud.DiskQuota.CountAccount(caller);
                return CreateAccount();
            });
        });
        // With a token that the function "authentication_getToken" has issued. It works once.
        cloud.Calls.Add(nameof(Accounts.SignInWithCustomTokenAsync), (caller, call) => Sessions.SignIn(caller, () =>
            _codes.Consume(CodeKind.SignIn, call.GetText("token"))?.Uid ??
                throw new CloudException(
                    CloudError.PermissionDenied, "Login failed: the token is wrong or has expired.")));
        cloud.Calls.AddAsync(nameof(Accounts.CreateUserAsync), CreateUserAsync);
        cloud.Calls.AddAsync(nameof(Accounts.SignInAsync), SignInAsync);
        cloud.Calls.AddAsync(nameof(Accounts.LinkAsync), LinkAsync);
        cloud.Calls.AddAsync(nameof(Accounts.ReauthenticateAsync), async (caller, call) =>
            cloud.Commit(await ReauthenticateAsync(caller, call)).ToData());
        // Needs the current password, and signs out all other devices.
        cloud.Calls.AddAsync(nameof(Accounts.ChangePasswordAsync), async (caller, call) =>
        {
            PasswordChecker.CheckStrength(call.GetText("new"));
            // Check the current password before hashing the new one: a hash takes long, and anybody could ask for one.
            var confirm = await ReauthenticateAsync(caller, call);
            var hash = await _passwords.HashAsync(call.GetText("new"), caller);
            return ReplacePassword(caller, () => confirm().Uid, hash);
        });
        Add(nameof(Accounts.SetNameAsync), (caller, call) =>
        {
            var name = call.GetText("name");
            if (name.Length > MaxNameLength)
                throw new CloudException(CloudError.InvalidArgument, "That name is too long.");
            _accounts.SetName(RequireUser(caller).Uid, name);
            return null;
        });
        Add(nameof(Accounts.ProvidersOfAsync), (caller, call) =>
        {
            var uid = _accounts.FindUid(call.GetText("email"));
            _passwords.CountAttempt(caller, uid);
            return uid is null ? null : _accounts.Find(uid)?.Providers.ToList<object?>();
        });
        Add(nameof(Accounts.IsKnownAsync), (_, call) =>
            _accounts.Find(call.GetText("uid")) is not null || _accounts.WasDeleted(call.GetText("uid")));
        // The token tells the web services which user is calling.
        Add(nameof(Accounts.GetTokenAsync), (caller, _) =>
            _tokens.Issue(caller, CodeKind.Identity, RequireUser(caller).Uid));
        cloud.Calls.AddAsync(nameof(Accounts.DeleteAsync), (caller, _) => DeleteAsync(caller, RequireUser(caller).Uid));
        // The session code names the user, since another one may be signed in by now. A repeated call finds no session.
        cloud.Calls.AddAsync(nameof(Accounts.DeleteAndSignOutAsync), async (caller, call) =>
            Sessions.FindUser(call.GetText("session")) is { } user ? await DeleteAsync(caller, user.Uid) : null);
        AddMailCalls();

        cloud.Calls.AddAsync("authentication_getToken", async (caller, call) =>
        {
            var uid = call.GetText("uid");
            if (_accounts.Find(uid) is null)
                await _newAccounts.WaitAsync(caller);
            return cloud.Commit(() => CallData.CreateMap(
                ("token", _tokens.IssueSignIn(caller, uid, call.GetText("secret")))));
        });
        // Only a device itself may ask for its user.
        Add("authentication_getUserIdForDevice", (caller, call) => call.GetText("did") == caller.DeviceToken
            ? CallData.CreateMap(("uid", Sessions.FindLastUid(caller)))
            : throw new CloudException(CloudError.PermissionDenied, "Users can't be looked up by device."));
    }

    public static CloudException NoSuchUserError => new(
        CloudError.NotFound,
        "There is no user record corresponding to this identifier. The user may have been deleted.");

    public Sessions Sessions { get; }

    /// <summary>Returns the user of an identity token; null if the token is wrong or has expired.</summary>
    public Task<CloudUser?> FindUserAsync(string token) =>
        _cloud.RunAsync(() => _accounts.Find(_codes.Find(CodeKind.Identity, token)?.Uid ?? ""));

    /// <summary>Registers a call that runs in one transaction.</summary>
    private void Add(string name, Func<Caller, CallData, object?> answer) =>
        _cloud.Calls.Add(name, (caller, call) => _cloud.Commit(() => answer(caller, call)));

    private async Task<object?> SignInAsync(Caller caller, CallData call)
    {
        var confirm = await VerifyAsync(caller, ReadCredential(call));
        var formerUser = caller.User;
        // An account without a password can't be opened again once its device has left it, so it is removed. It stays
        // if a copy of the device's folder still uses it on another computer.
        var isAbandoned = formerUser is { HasPassword: false }
            && !_codes.HasOther(formerUser.Uid, caller.DeviceToken);
        var answer = Sessions.SignIn(caller, () =>
        {
            var uid = confirm();
            isAbandoned &= uid != formerUser?.Uid;
            if (isAbandoned)
                CloseAccount(formerUser!.Uid);
            return uid;
        });
        if (isAbandoned)
            await _removals.FinishAsync(formerUser!.Uid, caller.NetworkAddress, clearsLog: false);
        return answer;
    }

    private async Task<object?> CreateUserAsync(Caller caller, CallData call)
    {
        var (credential, hash) = await HashNewPasswordAsync(caller, call);
        return Sessions.SignIn(caller, () =>
        {
            if (_accounts.FindUid(credential.Email) is not null)
                throw new CloudException(CloudError.EmailInUse, EmailInUseMessage);
            var uid = CreateAccount();
            _accounts.SetEmail(uid, credential.Email, isVerified: false);
            _accounts.SetPassword(uid, hash);
            return uid;
        });
    }

    /// <summary>Adds an email address and a password to the caller's account, which keeps its uid and its
    /// progress.</summary>
    private async Task<object?> LinkAsync(Caller caller, CallData call)
    {
        var (credential, hash) = await HashNewPasswordAsync(caller, call);
        return _cloud.Commit(() =>
        {
            var user = RequireUser(caller);
            if (user.HasPassword)
            {
                throw new CloudException(
                    CloudError.ProviderAlreadyLinked,
                    "The account has a password already. [ERROR_PROVIDER_ALREADY_LINKED]");
            }

            if (_accounts.FindUid(credential.Email) is { } owner && owner != user.Uid)
                throw new CloudException(CloudError.CredentialInUse, EmailInUseMessage);
            _accounts.SetEmail(user.Uid, credential.Email, isVerified: false);
            _accounts.SetPassword(user.Uid, hash);
            return (_accounts.Find(user.Uid) ?? user).ToData();
        });
    }

    /// <summary>Checks a new credential and hashes its password.</summary>
    private async Task<(EmailCredential Credential, string Hash)> HashNewPasswordAsync(Caller caller, CallData call)
    {
        var credential = ReadCredential(call);
        Outbox.CheckEmailAddress(credential.Email);
        PasswordChecker.CheckStrength(credential.Password);
        await _newAccounts.WaitAsync(caller);
        // Before hashing: that takes long, and the next call in the queue continues.
        _cloud.DiskQuota.CountAccount(caller);
        return (credential, await _passwords.HashAsync(credential.Password, caller));
    }

    /// <summary>Counts an attempt from the caller's network address. It stays counted if the call fails.</summary>
    private void CountAttempt(Caller caller) => _cloud.Commit(() =>
    {
        _passwords.CountAttempt(caller);
        return true;
    });

    /// <summary>Deletes an account with all its nodes, and signs the caller out if the account is theirs.</summary>
    private async Task<object?> DeleteAsync(Caller caller, string uid)
    {
        var isCaller = caller.Uid == uid;
        Sessions.Commit(caller, () =>
        {
            CloseAccount(uid);
            _accounts.MarkDeleted(uid);
            // The commit notifies the account's other devices.
            return isCaller ? caller.User = null : caller.User;
        });
        if (isCaller)
            Sessions.SignOutCaller(caller);
        await _removals.FinishAsync(uid, caller.NetworkAddress, clearsLog: true);
        return null;
    }

    private void CloseAccount(string uid)
    {
        _codes.DeleteAll(uid);
        _mailboxes.DeleteAll(uid);
        _passwords.DeleteAttempts(uid);
        _accounts.Close(uid);
    }

    private string CreateAccount()
    {
        var uid = Secrets.Create(15);
        _accounts.Add(uid, _cloud.Now);
        return uid;
    }

    /// <summary>Checks the password of the caller's own account. The returned function completes the check inside a
    /// commit, and gives the user.</summary>
    private async Task<Func<CloudUser>> ReauthenticateAsync(Caller caller, CallData call)
    {
        try
        {
            var confirm = await VerifyAsync(caller, ReadCredential(call));
            return () =>
            {
                if (caller.User is not { } user || confirm() != user.Uid)
                    throw PasswordChecker.ReauthenticationError;
                caller.ReauthenticatedUid = user.Uid;
                return user;
            };
        }
        catch (CloudException error) when (error.Code == CloudError.WrongPassword)
        {
            throw PasswordChecker.ReauthenticationError;
        }
    }

    /// <summary>Stores a new password, ends all other sessions of the account, and makes its codes and device secret
    /// void.</summary>
    private object ReplacePassword(Caller caller, Func<string> findUid, string hash)
    {
        Sessions.Commit(caller, () =>
        {
            var uid = findUid();
            _accounts.SetPassword(uid, hash);
            _accounts.ClearDeviceSecret(uid);
            _passwords.DeleteAttempts(uid);
            _codes.RevokeAll(uid);
            if (caller.Uid == uid)
                Sessions.RenewSessionCode(caller, uid);
            return true;
        });
        return Sessions.ToAnswer(caller);
    }

    /// <summary>Checks a password. The returned function completes the check inside a commit, and gives the account's
    /// uid.</summary>
    private async Task<Func<string>> VerifyAsync(Caller caller, EmailCredential credential)
    {
        var attempt = _cloud.Commit(() => _passwords.BeginAttempt(credential, caller));
        var renewed = await _passwords.CheckAsync(credential.Password, attempt, caller);
        return () => _passwords.Confirm(attempt, renewed);
    }

    private static CloudUser RequireUser(Caller caller) =>
        caller.User ?? throw new CloudException(CloudError.PermissionDenied, "Nobody is signed in.");

    private static EmailCredential ReadCredential(CallData call) =>
        new(call.GetText("email"), call.GetText("password"));
}
