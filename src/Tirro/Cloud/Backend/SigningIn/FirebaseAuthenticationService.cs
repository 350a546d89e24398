using Backend;
using Orvo.Core.Extensions.Promise;

namespace Ostra.Cloud.Firebase;

/// <summary>How to decide whether the next user who signs in is new, which the cloud itself doesn't tell.</summary>
public enum NewUserHackType
{
    None,
    MarkAsNew,

    /// <summary>They are new if their account was created just before they signed in.</summary>
    CheckIfNew,
}

/// <summary>Implements sign-in with the accounts of our own cloud.</summary>
public sealed class FirebaseAuthenticationService(
    FirebaseAuthenticationProvider authProvider, IFirebaseAuthTokenSource tokenSource) : IAuthenticationService
{
    private const int TokenTimeoutSeconds = 2;

    private readonly Accounts _accounts = authProvider.Auth;

    public static NewUserHackType NewUserHack
    {
        get => Stage.GetState<State>().Hack;
        set => Stage.GetState<State>().Hack = value;
    }

    /// <summary>Returns <see cref="NewUserHack"/>, and resets it, since it applies only to the next sign-in.</summary>
    public static NewUserHackType ConsumeNewUserHack()
    {
        var hack = NewUserHack;
        NewUserHack = NewUserHackType.None;
        return hack;
    }

    public Promise<IUserIdentity?> Authenticate(string? uid, bool forceAuthenticateAgain) =>
        !forceAuthenticateAgain && _accounts.CurrentUser?.Uid == uid
            ? Promise<IUserIdentity?>.Resolved(GetUserIdentity(_accounts.CurrentUser))
            : ToPromise(AnonymousLoginAsync(uid));

    public Promise<IUserIdentity?> LinkCredentials(ILoginCredentials creds) =>
        ToPromise(WithEmailCredential(creds, authProvider.LinkAsync));

    public Promise<IUserIdentity?> SignUp(ILoginCredentials credentials)
    {
        switch (credentials)
        {
            case IUsernamePasswordCredentials named:
                NewUserHack = NewUserHackType.MarkAsNew;
                return ToPromise(CreateAsync(named));
            case IAnonymousSignupCredentials:
                return ToPromise(_accounts.SignInAnonymouslyAsync());
            default:
                return SignIn(credentials);
        }
    }

    public Promise<IUserIdentity?> SignIn(ILoginCredentials credentials)
    {
        NewUserHack = NewUserHackType.CheckIfNew;
        return ToPromise(WithEmailCredential(credentials, _accounts.SignInAsync));
    }

    public Promise<IUserIdentity?> SignInWithToken(string token) =>
        authProvider.SignInWithToken(token).Then(static IUserIdentity? (identity) => identity);

    public Promise<IUserIdentity?> ReAuthenticate(ILoginCredentials credentials) =>
        ToPromise(WithEmailCredential(credentials, _accounts.ReauthenticateAsync));

    /// <summary>Signs out. An anonymous account replaces the former one in the same step, except without a network:
    /// then nobody is signed in, since the next person at this computer must not play in that account.</summary>
    public Promise<IUserIdentity?> SignOut(bool switchToAnonymous) => switchToAnonymous
        ? SwitchToAnonymousAsync().PromiseOnMainThread().Then(GetUserIdentity)
        : authProvider.SignOut().Then(static () => (IUserIdentity?)null);

    /// <summary>Sends a mail to the new address, which replaces the old one when the learner confirms it.</summary>
    public Promise<IUserIdentity?> UpdateEmail(string email) =>
        _accounts.SendChangeOfEmailAsync(email).PromiseOnMainThread()
            .Then(() => GetUserIdentity(_accounts.CurrentUser));

    public Promise DeleteAccount()
    {
        var uid = _accounts.CurrentUser?.Uid;
        return Authenticate(uid, true).Then(identity => identity?.Uid == uid && uid is not null
            ? _accounts.DeleteAsync().PromiseOnMainThread()
            : throw new InvalidOperationException("User ID does not match current user"));
    }

    public Promise SendPasswordResetEmail(string email) => authProvider.SendPasswordResetEmail(email);

    public Promise ChangePassword(IUsernamePasswordCredentials currentCredentials, string password) =>
        _accounts.ChangePasswordAsync(currentCredentials.GetFirebaseLoginCredential(), password).PromiseOnMainThread();

    public Promise ResetPassword(string code, string password) =>
        _accounts.ResetPasswordAsync(code, password).PromiseOnMainThread();

    private static IUserIdentity? GetUserIdentity(CloudUser? user) =>
        user is null ? null : new UserIdentity { Uid = user.Uid, Email = user.Email, DisplayName = user.DisplayName };

    private static Promise<IUserIdentity?> ToPromise(Task<CloudUser> work) =>
        work.PromiseOnMainThread().Then(GetUserIdentity);

    /// <summary>Awaits a call with credentials. Throws within the task if our cloud doesn't support them.</summary>
    private static async Task<CloudUser> WithEmailCredential(
        ILoginCredentials credentials, Func<EmailCredential, Task<CloudUser>> call) =>
        await call(credentials.GetFirebaseLoginCredential());

    private async Task<CloudUser> AnonymousLoginAsync(string? uid) =>
        await _accounts.SignInWithCustomTokenAsync(await tokenSource.GenerateAuthToken(uid));

    private async Task<CloudUser?> SwitchToAnonymousAsync()
    {
        try
        {
            // A broken connection may stay silent for long. The sign-in itself is never given up, since a late answer
            // would still replace the user.
            var token = tokenSource.GenerateAuthToken(null);
            await token.Then().Timeout(TokenTimeoutSeconds);
            if (token.IsResolved)
                return await _accounts.SignInWithCustomTokenAsync(token.Value);
        }
        catch (CloudException error) when (error.Code == CloudError.Network)
        {
            // Nobody is signed in then.
        }

        await _accounts.SignOutAsync();
        return null;
    }

    private async Task<CloudUser> CreateAsync(IUsernamePasswordCredentials credentials)
    {
        try
        {
            return await _accounts.CreateUserAsync(new EmailCredential(credentials.Username, credentials.Password));
        }
        catch (CloudException error) when (error.Code == CloudError.CredentialInUse)
        {
            throw WrapCredentialsInUseException(error);
        }
    }

    private static CredentialsInUseException WrapCredentialsInUseException(CloudException error) =>
        new(error is CredentialInUseException credentialError
            ? new OpaqueFirebaseCredential(credentialError.Credential)
            : null);

    /// <summary>A credential from the cloud, whose content isn't shown.</summary>
    private sealed class OpaqueFirebaseCredential(EmailCredential credential) : ILoginCredentials
    {
        public EmailCredential GetFirebaseLoginCredential() => credential;

        public override string ToString() => "Credential";
    }

    private sealed class State
    {
        public NewUserHackType Hack { get; set; }
    }
}
