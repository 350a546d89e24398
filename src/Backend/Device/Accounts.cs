using System.Runtime.CompilerServices;

namespace Backend;

/// <summary>Thrown when a credential to be linked already belongs to another account. The user can sign in to that one
/// with it.</summary>
public sealed class CredentialInUseException(string message, EmailCredential credential)
    : CloudException(CloudError.CredentialInUse, message)
{
    public EmailCredential Credential => credential;
}

/// <summary>Signs users in and out on this device, and changes their account. The user stays signed in over a
/// restart.</summary>
public sealed class Accounts
{
    private static readonly TimeSpan SignOutTimeout = TimeSpan.FromSeconds(2);

    private readonly Cloud _cloud;
    private readonly SavedSession _session;
    private readonly HashSet<string> _signedOutUids = [];

    /// <summary>The session code of a sign-in whose progress is still being copied; null if there is none.</summary>
    private string? _newSession;

    internal Accounts(Cloud cloud)
    {
        _cloud = cloud;
        _session = new SavedSession(cloud.Folder);
    }

    /// <summary>Raised after each sign-in, sign-out and change of the user.</summary>
    public event Action? StateChanged;

    /// <summary>Raised when a mail for this user was written to the device's own outbox, since no mail program shows
    /// it.</summary>
    public event Action<Mail>? MailArrived;

    public CloudUser? CurrentUser => _session.User;

    /// <summary>The user of the cloud file on this computer, until the first sign-in to the server; null after that.
    /// Their progress is copied to the server under the same uid.</summary>
    public CloudUser? LocalFileUser => _cloud.Server is not null && SavedSession.HasNeverSignedIn(_cloud.Folder)
        ? new SavedSession(_cloud.Options.DeviceFolder).User
        : null;

    /// <summary>Reads from the files of a closed application which user is signed in; null if there is none.</summary>
    public static CloudUser? ReadUser(CloudOptions options) => new SavedSession(
        CloudOptions.IsServerUrl(options.Location, out var server)
            ? ServerLink.GetServerFolder(options.DeviceFolder, server) : options.DeviceFolder).User;

    public Task<CloudUser> SignInAnonymouslyAsync() => RequestSignIn();

    /// <summary>Signs in with a token from the function "authentication_getToken". It works once.</summary>
    public Task<CloudUser> SignInWithCustomTokenAsync(string token) =>
        RequestSignIn(CallData.CreateMap(("token", token)));

    public Task<CloudUser> CreateUserAsync(EmailCredential credential) => RequestSignIn(credential.ToData());

    public Task<CloudUser> SignInAsync(EmailCredential credential) => RequestSignIn(credential.ToData());

    /// <summary>Adds an email address and a password to the current account, which keeps its uid and its
    /// progress.</summary>
    public async Task<CloudUser> LinkAsync(EmailCredential credential)
    {
        try
        {
            return await CallAsync(OnUserChanged, credential.ToData());
        }
        catch (CloudException error) when (error.Code == CloudError.CredentialInUse)
        {
            throw new CredentialInUseException(error.Message, credential);
        }
    }

    public Task<CloudUser> ReauthenticateAsync(EmailCredential credential) =>
        CallAsync(OnUserChanged, credential.ToData());

    /// <summary>Changes the password, for which the current one is needed. All other devices are signed out.</summary>
    public Task ChangePasswordAsync(EmailCredential currentCredential, string password) =>
        CallAsync(SaveNewSession, CallData.CreateMap(
            ("email", currentCredential.Email),
            ("password", EmailCredential.NormalisePassword(currentCredential.Password)),
            ("new", EmailCredential.NormalisePassword(password))));

    /// <summary>Sets the user's name, which is also printed on diplomas.</summary>
    public Task SetNameAsync(string name) => CallAsync(IgnoreAnswer, CallData.CreateMap(("name", name)));

    /// <summary>Returns the ways to sign in to the account with an email address, such as "password"; empty if there is
    /// no such account.</summary>
    public Task<IReadOnlyList<string>> ProvidersOfAsync(string email) => CallAsync<IReadOnlyList<string>>(
        static providers => [.. Tree.Children(providers).Select(static p => p.Value).OfType<string>()],
        CallData.CreateMap(("email", email)));

    /// <summary>Whether the cloud has this account, or has deleted it. False if the cloud was restored from a backup
    /// that is older than the account.</summary>
    public Task<bool> IsKnownAsync(string uid) =>
        CallAsync(static known => known is true, CallData.CreateMap(("uid", uid)));

    /// <summary>Returns a token that tells the web services which user is calling.</summary>
    public Task<string> GetTokenAsync() => CallAsync(static token => token as string ?? "");

    public Task SendPasswordResetAsync(string email) => CallAsync(IgnoreAnswer, CallData.CreateMap(("email", email)));

    public Task SendVerificationAsync() => CallAsync(IgnoreAnswer);

    /// <summary>Sends a link to a new address. The account's address changes when the link is opened.</summary>
    public Task SendChangeOfEmailAsync(string email) => CallAsync(IgnoreAnswer, CallData.CreateMap(("email", email)));

    /// <summary>Sets a new password with the code of a reset mail. All other devices are signed out.</summary>
    public Task ResetPasswordAsync(string code, string password) =>
        CallAsync(SaveNewSession, CallData.CreateMap(
            ("code", code), ("password", EmailCredential.NormalisePassword(password))));

    /// <summary>Signs out. Without a network, the cloud is told later.</summary>
    public Task SignOutAsync() => EndSessionAsync(nameof(SignOutAsync));

    /// <summary>Deletes the account with all its nodes, and signs out. Without a network, the cloud deletes it
    /// later.</summary>
    public Task DeleteAndSignOutAsync() => EndSessionAsync(nameof(DeleteAndSignOutAsync));

    private Task EndSessionAsync(string call) => _cloud.Run(null, async () =>
    {
        var ending = _cloud.CallAsync(OfflineRule.Persist, call, CallData.CreateMap(("session", _session.Code)));
        if (ending.IsCompleted)
            await ending;
        // A server gets the saved call in any case. A file gets none once the program has ended.
        else if (_cloud is { IsServer: false, IsConnected: true })
            await Task.WhenAny(ending, Task.Delay(SignOutTimeout));
        return SetUser("", null);
    });

    /// <summary>Derives the device's secret for this server, so that the operator of another server can't use it
    /// here.</summary>
    /// <param name="secret">The secret of the device, which no server gets.</param>
    public string SecretForServer(string secret) => _cloud.Server is { } server
        ? Secrets.Digest($"{secret} {server.IdnHost}:{server.Port}")
        : secret;

    /// <summary>Deletes the account with all its nodes, and what it has left in files on this device.</summary>
    public async Task DeleteAsync()
    {
        var uid = CurrentUser?.Uid;
        await CallAsync(_ => SetUser("", null));
        await _cloud.DeleteTracesAsync(uid, keepsAccount: false);
    }

    /// <summary>The code that keeps this device signed in. Each new connection sends it first.</summary>
    internal string SessionCode => _newSession ?? _session.Code;

    /// <summary>Whether this user has signed out since the application started.</summary>
    internal bool HasSignedOut(string uid) => _signedOutUids.Contains(uid);

    /// <summary>Called when the cloud has found the user of a session code. The user is null if the session has
    /// ended.</summary>
    internal void OnGreeted(string code, object? user)
    {
        // If the code has changed, the user has signed out since, and the cloud is told that next.
        if (code == _session.Code && OnUserChanged(user) is { } known)
            // A restored cloud may not have known the user for a while, and may have refused their changes.
            SendArchivedChanges(known);
    }

    /// <summary>Updates the current user after a change on any device; null signs out. Ignores it if only the time of
    /// the last sign-in differs.</summary>
    internal CloudUser OnUserChanged(object? user)
    {
        var (oldUser, newUser) = (CurrentUser, CloudUser.FromData(user));
        if (newUser is null
            || newUser with { LastSignInMilliseconds = oldUser?.LastSignInMilliseconds ?? 0 } != oldUser)
        {
            SetUser(newUser is null ? null : _session.Code, newUser);
        }

        // Null if the session has ended. Calls that change the account always get a user.
        return newUser!;
    }

    internal void OnMail(CallData mail) =>
        _cloud.PostEvent(
            () => MailArrived?.Invoke(new(mail.GetText("to"), mail.GetText("subject"), mail.GetText("link"))));

    /// <summary>Makes a call that signs a user in.</summary>
    /// <param name="name">The call's name on the server: that of the calling method, so renaming one changes what
    /// devices and servers of other versions understand.</param>
    private Task<CloudUser> RequestSignIn(object? data = null, [CallerMemberName] string name = "") =>
        _cloud.Run(name, async () => await CompleteSignInAsync(await _cloud.CallAsync(OfflineRule.Fail, name, data)));

    private async Task<CloudUser> CompleteSignInAsync(object? answer)
    {
        CallData signed = new(answer);
        var user = CloudUser.FromData(signed["user"])
            ?? throw new FormatException("The cloud's answer to a sign-in contains no user.");
        try
        {
            _newSession = signed.GetText("session");
            await _cloud.PrepareImportAsync(user);
            SetUser(_newSession, user);
        }
        finally
        {
            _newSession = null;
        }

        _cloud.ImportLocalData(user);
        SendArchivedChanges(user);
        return user;
    }

    private void SendArchivedChanges(CloudUser user) =>
        _cloud.ChangeArchive?.Replay(
            user.Uid, (name, data) => _cloud.CallAsync(OfflineRule.Persist, name, data).LogErrors());

    /// <summary>Stores the new session code after a change of password.</summary>
    private bool SaveNewSession(object? answer)
    {
        _session.Save(new CallData(answer).GetText("session"), CurrentUser);
        return true;
    }

    /// <param name="session">Null if the session was ended by another device.</param>
    private bool SetUser(string? session, CloudUser? user)
    {
        var isUnchanged = user is null && CurrentUser is null;
        if (CurrentUser is { } previous && previous.Uid != user?.Uid)
        {
            _signedOutUids.Add(previous.Uid);
            _cloud.DeleteCachedNodes();
        }

        if (session is null)
            _session.End();
        else
            _session.Save(session, user);
        if (!isUnchanged)
            _cloud.PostEvent(() => StateChanged?.Invoke());
        return true;
    }

    private static bool IgnoreAnswer(object? answer) => true;

    /// <summary>Makes a call that has the name of the calling method, as in <see cref="RequestSignIn"/>.</summary>
    private Task<T> CallAsync<T>(Func<object?, T> convert, object? data = null, [CallerMemberName] string name = "") =>
        _cloud.Run(name, async () => convert(await _cloud.CallAsync(OfflineRule.Fail, name, data)));
}
