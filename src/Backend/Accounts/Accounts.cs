using System.Runtime.CompilerServices;

namespace Backend;

/// <summary>The credential belongs to another account, which one can sign in to with it.</summary>
public sealed class CredentialInUseException(string message, EmailCredential credential)
    : CloudException(CloudError.CredentialInUse, message)
{
    public EmailCredential Credential => credential;
}

/// <summary>Signing in and out, and the account of whoever is signed in. They stay so over a restart.</summary>
public sealed class Accounts
{
    internal const string UserChanged = "user";
    internal const string Mailed = "mail";

    private static readonly TimeSpan LongestFarewell = TimeSpan.FromSeconds(2);

    private readonly Cloud _cloud;
    private readonly KeptSession _session;
    private readonly HashSet<string> _left = [];

    /// <summary>The cloud has signed somebody in already, who is told so once their years are ready.</summary>
    private string? _entering;

    internal Accounts(Cloud cloud)
    {
        _cloud = cloud;
        _session = new KeptSession(cloud.Folder);
    }

    /// <summary>After each sign-in, sign-out and change of the user.</summary>
    public event Action? StateChanged;

    /// <summary>A mail lies in this device's own folder, where nobody would look for it.</summary>
    public event Action<Mail>? MailArrived;

    public CloudUser? CurrentUser => _session.User;

    /// <summary>Who was signed in to this computer's own file, as long as nobody was signed in to this server from
    /// here. What they have achieved comes along with their uid.</summary>
    public CloudUser? FormerUser => _cloud.Server is not null && KeptSession.IsNew(_cloud.Folder)
        ? new KeptSession(_cloud.Options.DeviceFolder).User
        : null;

    /// <summary>Who is signed in on a device that isn't running.</summary>
    public static CloudUser? UserIn(CloudOptions options) => new KeptSession(
        Connection.IsAddress(options.Place, out var server)
            ? Connection.FolderOf(options.DeviceFolder, server) : options.DeviceFolder).User;

    public Task<CloudUser> SignInAnonymouslyAsync() => AskToEnter();

    /// <summary>With a token that the function "authentication_getToken" has issued. It works once.</summary>
    public Task<CloudUser> SignInWithCustomTokenAsync(string token) => AskToEnter(CallData.Of(("token", token)));

    public Task<CloudUser> CreateUserAsync(EmailCredential credential) =>
        AskToEnter(credential.Composed.ToData());

    public Task<CloudUser> SignInAsync(EmailCredential credential) =>
        Prove(credential, known => AskToEnter(known.ToData()));

    /// <summary>Adds the credential to the account that is signed in. Its uid stays, and with it the
    /// progress.</summary>
    public async Task<CloudUser> LinkAsync(EmailCredential credential)
    {
        try
        {
            return await Ask(Hear, credential.Composed.ToData());
        }
        catch (CloudException error) when (error.Code == CloudError.CredentialInUse)
        {
            throw new CredentialInUseException(error.Message, credential);
        }
    }

    public Task<CloudUser> ReauthenticateAsync(EmailCredential credential) =>
        Prove(credential, known => Ask(Hear, known.ToData()));

    /// <summary>Only for whoever knows the present password. Every other device has to sign in anew.</summary>
    public Task ChangePasswordAsync(EmailCredential present, string password) => Prove(present, known => Ask(
        Renew, CallData.Of(
            ("email", known.Email), ("password", known.Password), ("new", EmailCredential.Compose(password)))));

    /// <summary>What the user is called, here and on diplomas.</summary>
    public Task SetNameAsync(string name) => Ask(Done, CallData.Of(("name", name)));

    public Task<IReadOnlyList<string>> ProvidersOfAsync(string email) => Ask<IReadOnlyList<string>>(
        static providers => [.. Tree.Children(providers).Select(static p => p.Value).OfType<string>()],
        CallData.Of(("email", email)));

    /// <summary>Whether the cloud has or had this account. Taken back to an older copy, it may never have heard of
    /// it.</summary>
    public Task<bool> IsKnownAsync(string uid) => Ask(static known => known is true, CallData.Of(("uid", uid)));

    /// <summary>Proves to the web services who is asking.</summary>
    public Task<string> GetTokenAsync() => Ask(static token => token as string ?? "");

    public Task SendPasswordResetAsync(string email) => Ask(Done, CallData.Of(("email", email)));

    public Task SendVerificationAsync() => Ask(Done);

    /// <summary>The new address counts once its link was opened.</summary>
    public Task SendChangeOfEmailAsync(string email) => Ask(Done, CallData.Of(("email", email)));

    /// <summary>With the code of a reset mail. Whoever else was signed in, or has a key or a code, is locked
    /// out.</summary>
    public Task ResetPasswordAsync(string code, string password) =>
        Ask(Renew, CallData.Of(("code", code), ("password", EmailCredential.Compose(password))));

    /// <summary>Without a network too: the cloud learns of it later.</summary>
    public Task SignOutAsync() => LeaveAsync(nameof(SignOutAsync));

    /// <summary>Deletes the account with all its nodes, and signs out. Without a network too: the cloud does it
    /// later.</summary>
    public Task DeleteAndSignOutAsync() => LeaveAsync(nameof(DeleteAndSignOutAsync));

    private Task LeaveAsync(string call) => _cloud.Run(null, async () =>
    {
        var told = _cloud.Ask(Offline.Lasts, call, CallData.Of(("session", _session.Code)));
        if (told.IsCompleted)
            await told;
        else
            // It goes out sooner or later, but others should know at once if they can.
            await Task.WhenAny(told, Task.Delay(_cloud.IsConnected ? LongestFarewell : TimeSpan.Zero));
        return Become("", null);
    });

    /// <summary>What proves to this cloud that an account is the device's own. Whoever runs another server can do
    /// nothing with it here.</summary>
    /// <param name="secret">What the device keeps for itself.</param>
    public string SecretHere(string secret) => _cloud.Server is { } server
        ? Secrets.Digest($"{secret} {server.IdnHost}:{server.Port}")
        : secret;

    /// <summary>Devices used to tell every server the same secret. The one that opens the account here becomes this
    /// server's own, once.</summary>
    public async Task ChangeSecretAsync(string secret)
    {
        const string changed = "own-secret";
        if (_cloud.Server is null || DeviceFile.Read(_cloud.Folder, changed) is not null)
            return;
        await Ask(Done, CallData.Of(("former", Secrets.Digest(secret)), ("secret", SecretHere(secret))));
        DeviceFile.Write(_cloud.Folder, changed, "");
    }

    /// <summary>The account with all its nodes.</summary>
    public Task DeleteAsync() => Ask(_ => Become("", null));

    /// <summary>What keeps this device signed in. A connection that comes back meanwhile begins with it.</summary>
    internal string SessionCode => _entering ?? _session.Code;

    /// <summary>Whether this user was signed in here in this run, and then another one or nobody.</summary>
    internal bool HaveLeft(string uid) => _left.Contains(uid);

    /// <summary>The cloud has found out by a session's code whom this device stands for, if anybody.</summary>
    internal void Greeted(string code, object? user)
    {
        // It was signed out since, and the cloud will learn that next.
        if (code == _session.Code && Hear(user) is { } known)
            // The cloud may have been another one for a while, which knew nobody.
            EmptyShelf(known);
    }

    /// <summary>Another device may have changed or deleted the account, or ended this session with a new password. That
    /// it has signed in there concerns nobody here.</summary>
    internal CloudUser Hear(object? user)
    {
        var (before, now) = (CurrentUser, CloudUser.FromData(user));
        if (now is null || now with { LastSignInMilliseconds = before?.LastSignInMilliseconds ?? 0 } != before)
            Become(now is null ? null : _session.Code, now);
        return now!;
    }

    internal void HearMail(CallData mail) =>
        _cloud.Post(() => MailArrived?.Invoke(new(mail.Text("to"), mail.Text("subject"), mail.Text("link"))));

    private Task<CloudUser> AskToEnter(object? data = null, [CallerMemberName] string name = "") =>
        _cloud.Run(name, async () => await EnterAsync(await _cloud.Ask(Offline.Fails, name, data)));

    private async Task<CloudUser> EnterAsync(object? answer)
    {
        CallData signed = new(answer);
        var user = CloudUser.FromData(signed["user"]) ?? throw new FormatException("The cloud has named no user.");
        try
        {
            _entering = signed.Text("session");
            await _cloud.PackAsync(user);
            Become(_entering, user);
        }
        finally
        {
            _entering = null;
        }

        _cloud.TakeAlong(user);
        EmptyShelf(user);
        return user;
    }

    private void EmptyShelf(CloudUser user) =>
        _cloud.Shelf?.Empty(user.Uid, (name, data) => _cloud.Ask(Offline.Lasts, name, data).LogErrors());

    /// <summary>If the account is signed in here, it stays so with another code.</summary>
    private bool Renew(object? answer)
    {
        _session.Keep(new CallData(answer).Text("session"), CurrentUser);
        return true;
    }

    /// <param name="session">None if it has ended elsewhere.</param>
    private bool Become(string? session, CloudUser? user)
    {
        var isSilent = user is null && CurrentUser is null;
        if (CurrentUser is { } former && former.Uid != user?.Uid)
        {
            _left.Add(former.Uid);
            _cloud.KeptNodes?.Forget();
        }

        if (session is null)
            _session.End();
        else
            _session.Keep(session, user);
        if (!isSilent)
            _cloud.Post(() => StateChanged?.Invoke());
        return true;
    }

    /// <summary>Earlier versions have kept passwords as they were typed.</summary>
    private static async Task<T> Prove<T>(EmailCredential credential, Func<EmailCredential, Task<T>> ask)
    {
        var composed = credential.Composed;
        try
        {
            return await ask(composed);
        }
        catch (CloudException error)
            when (error.Code == CloudError.WrongPassword && composed.Password != credential.Password)
        {
            return await ask(credential);
        }
    }

    private static bool Done(object? answer) => true;

    private Task<T> Ask<T>(Func<object?, T> take, object? data = null, [CallerMemberName] string name = "") =>
        _cloud.Run(name, async () => take(await _cloud.Ask(Offline.Fails, name, data)));
}
