using Backend;
using Orvo.Core.Extensions.Promise;

namespace Ostra.Cloud.Firebase;

/// <summary>Wraps the cloud's accounts, so that calls return promises that settle on the main thread.</summary>
public sealed class FirebaseAuthenticationProvider
{
    private const int MaxMailChecks = 20;
    private static readonly TimeSpan MailCheckDelay = TimeSpan.FromMilliseconds(100);

    public FirebaseAuthenticationProvider(Accounts auth)
    {
        Auth = auth;
        auth.StateChanged += AuthStateChanged;
        AuthStateChanged();
    }

    public Accounts Auth { get; }

    public CloudUser? CurrentFirebaseUser => Auth.CurrentUser;

    /// <summary>Called when a learner has signed in or out, or their account has changed.</summary>
    public Action? OnAuthStateChanged { get; set; }

    public Promise<IUserIdentity> SignInWithToken(string token) => ToPromise(Auth.SignInWithCustomTokenAsync(token));

    public Promise<IUserIdentity> SignIn(EmailCredential credential) => ToPromise(Auth.SignInAsync(credential));

    public Promise SignupWithEmailAndPassword(string email, string password) =>
        ((Task)Auth.CreateUserAsync(new(email, password))).PromiseOnMainThread();

    public Promise<IUserIdentity> LinkCredentials(EmailCredential credential) => ToPromise(LinkAsync(credential));

    public Promise SendPasswordResetEmail(string email) => Auth.SendPasswordResetAsync(email).PromiseOnMainThread();

    public Promise SignOut()
    {
        Log.Message("FirebaseAuthenticationProvider.SignOut ()");
        return Auth.SignOutAsync().PromiseOnMainThread();
    }

    /// <summary>Adds a credential to the current account, and waits up to two seconds until the account has its email
    /// address.</summary>
    internal async Task<CloudUser> LinkAsync(EmailCredential credential)
    {
        var linked = await Auth.LinkAsync(credential);
        for (var i = 0; i < MaxMailChecks && string.IsNullOrEmpty(CurrentFirebaseUser?.Email); i++)
            await Task.Delay(MailCheckDelay, Stage.Running.Clock.Provider);
        return CurrentFirebaseUser ?? linked;
    }

    private static Promise<IUserIdentity> ToPromise(Task<CloudUser> work) =>
        work.PromiseOnMainThread().Then(FirebaseToUserIdentity);

    private static IUserIdentity FirebaseToUserIdentity(CloudUser user) =>
        new UserIdentity { Uid = user.Uid, Email = user.Email ?? "", DisplayName = user.DisplayName };

    private void AuthStateChanged() => EngineMainThread.Invoke(() =>
    {
        Log.Message("FirebaseAuthenticationProvider.AuthStateChanged()");
        OnAuthStateChanged?.Invoke();
    });
}
