/*
 * Signs users in and out, and creates, links and deletes accounts, through an Accounts object,
 * with the results handed out as promises. Sign-in tasks go through Settle, which moves to the
 * main thread and turns the CloudUser into an identity. Where no credentials are given,
 * Authenticate gets a token for the uid from the token source and signs in with that. SignUp with
 * a user name and SignIn leave a mark in NewUserHack, for whoever handles the change of user to
 * collect with TakeNewUserHack.
 */
using Backend;
using Orvo.Core.Extensions.Promise;

namespace Ostra.Cloud.Firebase;

using Promise = Orvo.Core.Promise;

/// How the next user who signs in is known to be new.
public enum NewUserHackType
{
    None,
    MarkAsNew,
    CheckIfNew,
}

public sealed class FirebaseAuthenticationService(Accounts accounts, IFirebaseAuthTokenSource tokenSource)
    : IAuthenticationService
{
    /// <summary>
    /// 20 checks with pauses of 100 ms make about 2 seconds of waiting at most.
    /// </summary>
    private const int MailChecks = 20;
    private static readonly TimeSpan MailCheckDelay = TimeSpan.FromMilliseconds(100);

    public static NewUserHackType NewUserHack
    {
        get => Stage.Of<Next>().Hack;
        set => Stage.Of<Next>().Hack = value;
    }

    /// It counts for one change of the user.
    public static NewUserHackType TakeNewUserHack()
    {
        // Reading and clearing go together: the first caller gets the mark, and a second one gets
        // None until another call sets it.
        var taken = NewUserHack;
        NewUserHack = NewUserHackType.None;
        return taken;
    }

    /// <summary>
    /// Null stands for nobody: while nobody is signed in, a null uid without force resolves at once
    /// to a null identity and signs nobody in. With force, or with another uid, a token is
    /// requested.
    /// </summary>
    public Promise<IUserIdentity?> Authenticate(string? uid, bool forceAuthenticateAgain) =>
        !forceAuthenticateAgain && accounts.CurrentUser?.Uid == uid
            ? Promise<IUserIdentity?>.Resolved(GetUserIdentity(accounts.CurrentUser))
            : Settle(AnonymousLoginAsync(uid));

    public Promise<IUserIdentity?> LinkCredentials(ILoginCredentials creds) => Settle(LinkAsync(creds));

    public Promise<IUserIdentity?> SignUp(ILoginCredentials credentials)
    {
        switch (credentials)
        {
            case IUsernamePasswordCredentials named:
                // Set before the work starts, because the change of user may be noticed before the
                // promise settles.
                NewUserHack = NewUserHackType.MarkAsNew;
                return Settle(CreateAsync(named));
            case IAnonymousSignupCredentials:
                return Settle(accounts.SignInAnonymouslyAsync());
            default:
                return SignIn(credentials);
        }
    }

    public Promise<IUserIdentity?> SignIn(ILoginCredentials credentials)
    {
        NewUserHack = NewUserHackType.CheckIfNew;
        return Settle(With(credentials, accounts.SignInAsync));
    }

    public Promise<IUserIdentity?> SignInWithToken(string token) => Settle(accounts.SignInWithCustomTokenAsync(token));

    public Promise<IUserIdentity?> ReAuthenticate(ILoginCredentials credentials) =>
        Settle(With(credentials, accounts.ReauthenticateAsync));

    /// Whoever goes on without a name is signed in as the former account is left: without a network they stay who they
    /// are, and never nobody.
    public Promise<IUserIdentity?> SignOut(bool switchToAnonymous)
    {
        Log.Message("FirebaseAuthenticationProvider.SignOut ()");
        return switchToAnonymous
            ? Authenticate(null, true)
            : accounts.SignOutAsync().PromiseOnMainThread().Then(static () => (IUserIdentity?)null);
    }

    /// The address changes when the learner confirms it from the mail.
    public Promise<IUserIdentity?> UpdateEmail(string email) =>
        accounts.SendChangeOfEmailAsync(email).PromiseOnMainThread().Then(() => GetUserIdentity(accounts.CurrentUser));

    public Promise DeleteAccount()
    {
        var uid = accounts.CurrentUser?.Uid;
        // Deletes only if the renewed sign-in has returned the same uid, so that another account
        // can't be deleted by mistake. Without a current user the uid is null and nothing is
        // deleted.
        return Authenticate(uid, true).Then(identity => identity?.Uid == uid && uid is not null
            ? accounts.DeleteAsync().PromiseOnMainThread()
            : throw new InvalidOperationException("User ID does not match current user"));
    }

    public Promise SendPasswordResetEmail(string email) => accounts.SendPasswordResetAsync(email).PromiseOnMainThread();

    public Promise ChangePassword(IUsernamePasswordCredentials present, string password) =>
        accounts.ChangePasswordAsync(present.GetFirebaseLoginCredential(), password).PromiseOnMainThread();

    public Promise ResetPassword(string code, string password) =>
        accounts.ResetPasswordAsync(code, password).PromiseOnMainThread();

    private static IUserIdentity? GetUserIdentity(CloudUser? user) =>
        user is null ? null : new UserIdentity { Uid = user.Uid, Email = user.Email, DisplayName = user.DisplayName };

    private static Promise<IUserIdentity?> Settle(Task<CloudUser> work) =>
        work.PromiseOnMainThread().Then(GetUserIdentity);

    /// Not everything that somebody signs in with is anything to our cloud; that is a failure like any other.
    private static async Task<CloudUser> With(
        ILoginCredentials credentials, Func<EmailCredential, Task<CloudUser>> call) =>
        await call(credentials.GetFirebaseLoginCredential());

    /// <summary>
    /// The token comes first: if the source fails, the accounts haven't been touched and the
    /// present user stays signed in.
    /// </summary>
    private async Task<CloudUser> AnonymousLoginAsync(string? uid) =>
        await accounts.SignInWithCustomTokenAsync(await tokenSource.GenerateAuthToken(uid));

    /// <summary>
    /// Translates two forms of the same error, credentials already in use, to one exception. If the
    /// cloud supplied a credential, it is wrapped so that the caller can pass it to SignIn;
    /// otherwise the exception carries null. Other errors pass unchanged.
    /// </summary>
    private async Task<CloudUser> CreateAsync(IUsernamePasswordCredentials credentials)
    {
        try
        {
            return await accounts.CreateUserAsync(new EmailCredential(credentials.Username, credentials.Password));
        }
        catch (CredentialInUseException error)
        {
            throw new CredentialsInUseException(new OpaqueFirebaseCredential(error.Credential));
        }
        catch (CloudException error) when (error.Code == CloudError.CredentialInUse)
        {
            throw new CredentialsInUseException(null);
        }
    }

    /// The address may arrive a little after the link.
    private async Task<CloudUser> LinkAsync(ILoginCredentials credentials)
    {
        var linked = await accounts.LinkAsync(credentials.GetFirebaseLoginCredential());
        // Stops as soon as the current user has an address. When the checks run out, the user is
        // returned without one instead of failing.
        for (var i = 0; i < MailChecks && string.IsNullOrEmpty(accounts.CurrentUser?.Email); i++)
            await Task.Delay(MailCheckDelay, Stage.Running.Clock.Provider);
        return accounts.CurrentUser ?? linked;
    }

    /// One that the cloud handed out; its content is nobody's business.
    private sealed class OpaqueFirebaseCredential(EmailCredential credential) : ILoginCredentials
    {
        public EmailCredential GetFirebaseLoginCredential() => credential;

        /// <summary>
        /// A fixed word keeps the credential out of logs and messages.
        /// </summary>
        public override string ToString() => "Credential";
    }

    private sealed class Next
    {
        public NewUserHackType Hack { get; set; }
    }
}
