/*
 * Gets the player an account, then keeps their display name in step with the database. SignIn
 * repeats TrySignIn, which either continues with an existing user or signs up a new one; an
 * exception there means a pause and another attempt. If the network is lost while credentials are
 * chosen, the loop ends instead, and a connectivity handler calls SignIn again later. Subclasses
 * adapt this by overriding the choice of credentials and the game centre name.
 */
using Backend;
using Modules.Init;
using Orvo.Remoting;
using Orvo.Remoting.Analytics;
using Ostra.Cloud.Firebase;

namespace Tamsil.MVP;

/// <summary>Signs the player in automatically, with retries, and makes sure that they have a name.</summary>
public class GamerAccountService : GameService
{
    private const double FirstPauseSeconds = 1;
    private const double MaxPauseSeconds = 8;

    private static ServiceManager.Resolver Services => ServiceManager.ResolveFor<GamerAccountService>();

    public bool AutomaticLogin { get; init; } = true;

    /// <summary>The player's name in the system's game centre, or null.</summary>
    protected virtual string? GameCentreName => null;

    public override async Task Initialize(string schemaVersion)
    {
        if (AutomaticLogin)
            await SignIn();
        // There may still be no user at this point, if automatic login is off or the network was
        // lost. The subscription made here skips such a state and handles a user who appears
        // later.
        await SyncDisplayName(schemaVersion);
    }

    public async Task SignIn()
    {
        Backoff pauses = new(FirstPauseSeconds, MaxPauseSeconds);
        // There is no limit on attempts, so Initialize waits here until one of them returns true.
        while (!await TrySignIn())
        {
            var pause = pauses.NextPause();
            Log.Message($"[GameCore] Backoff for {pause.TotalSeconds}s ");
            Analytics.Track("game_auth_retry", "value", pause.TotalSeconds);
            await Task.Delay(pause, Stage.Running.Clock.Provider);
        }
    }

    /// <summary>Links an anonymous account to credentials, with which the player can sign in elsewhere.</summary>
    public async Task LinkGameCredentialsAsync()
    {
        try
        {
            var credentials = await SelectSignupCredentialsForCurrentPlatform();
            // There is nothing to link in these cases. The default selection is anonymous, so this
            // method only has an effect in a subclass that offers other credentials.
            if (credentials is null or IAnonymousSignupCredentials)
                return;
            var (authentication, user) = await Services.Async<IAuthenticationService, IAuthenticatedUser>();
            var identity = await authentication.LinkCredentials(credentials);
            await user.SetDisplayNameAsync(identity?.DisplayName ?? "");
        }
        catch (Exception error)
        {
            Log.Error("[GameCore] Could not link credentials to anonymous account; " + error);
            // Leaves the decision to the caller. ContinueAs ignores the error, so a failed link
            // doesn't make the sign-in fail and repeat.
            throw;
        }
    }

    /// <summary>Signs out, and doesn't create a new anonymous account.</summary>
    public void LogOut() => LogoutAsync().LogErrors();

    /// <summary>
    /// Override this to offer the credentials of a platform. Null makes SignUp use an anonymous
    /// account, and makes linking do nothing.
    /// </summary>
    protected virtual Task<ILoginCredentials?> SelectSignupCredentialsForCurrentPlatform() =>
        Task.FromResult<ILoginCredentials?>(new AnonymousSignupCredentials());

    private static async Task LogoutAsync() =>
        await (await Services.Service<IAuthenticationService>()).SignOut(switchToAnonymous: false);

    /// <summary>
    /// Returns false for any exception, which makes SignIn pause and try again. True means that no
    /// retry is needed, not that there is a user: it is also returned when SignUp leaves the work
    /// to the connectivity handler.
    /// </summary>
    private async Task<bool> TrySignIn()
    {
        try
        {
            var user = await Services.Service<IAuthenticatedUser>();
            if (user.Value is { } identity)
                await ContinueAs(identity);
            else
                await SignUp();
            return true;
        }
        catch (Exception error)
        {
            Log.Error(error.ToString());
            Analytics.Track("game_auth_failure", "error", error.Message);
            return false;
        }
    }

    private async Task ContinueAs(IUserIdentity identity)
    {
        Analytics.Track("game_auth_has_user");
        Log.Message("[GameCore] Persistent login for " + identity.Uid);
        // Only an account that isn't registered yet goes on to be linked.
        if (identity.IsRegistered)
            return;
        try
        {
            await LinkGameCredentialsAsync();
        }
        catch (Exception)
        {
            // The error is logged, and the account stays as it was.
        }
    }

    private async Task SignUp()
    {
        await NetConnectivity.Ready;
        Analytics.Track("game_auth_sign_in");
        ILoginCredentials? credentials;
        try
        {
            credentials = await SelectSignupCredentialsForCurrentPlatform();
        }
        catch (Exception) when (!NetConnectivity.IsConnectionAvailable)
        {
            // Continues when there is a network again.
            NetConnectivity.OnConnectivityChanged += SignInWhenConnected;
            // Returning normally makes TrySignIn report true and ends the retry loop. Throwing
            // would keep the loop running beside the handler, and both would sign in.
            return;
        }
        catch (Exception error)
        {
            Analytics.Track("game_auth_fallback", "error", error.Message);
            // Null selects an anonymous signup below, so a failed selection doesn't keep the
            // player out.
            credentials = null;
        }

        var identity = await SignUp(credentials ?? new AnonymousSignupCredentials());
        Log.Message("[GameCore] Signed in as " + identity?.Uid);
        Analytics.Track("sign_in", "displayName", identity?.DisplayName);
    }

    /// <summary>
    /// Makes at most two attempts, first with the given credentials and then anonymously. If the
    /// first was already anonymous, the error goes up to TrySignIn, and the next attempt comes
    /// after a pause.
    /// </summary>
    private static async Task<IUserIdentity?> SignUp(ILoginCredentials credentials)
    {
        var authentication = await Services.Service<IAuthenticationService>();
        try
        {
            return await authentication.SignUp(credentials);
        }
        catch (Exception error)
        {
            Log.Error($"[GameCore] Could not sign in with {credentials}; {error}");
            if (credentials is IAnonymousSignupCredentials)
                throw;
            Log.Message("[GameCore] Trying anonymous signup");
            Analytics.Track("game_auth_fallback", "error", error.Message);
            return await authentication.SignUp(new AnonymousSignupCredentials());
        }
    }

    private void SignInWhenConnected(bool isConnected)
    {
        if (!isConnected)
            return;
        // Unsubscribes before signing in, so that later changes of the network don't start a
        // second login. SignUp subscribes again if the network is lost once more.
        NetConnectivity.OnConnectivityChanged -= SignInWhenConnected;
        SignIn().LogErrors();
    }

    private async Task SyncDisplayName(string schemaVersion)
    {
        var (cloud, user) = await Services.Async<Cloud, IAuthenticatedUser>();
        var names = cloud.Database.Root.Child(schemaVersion).Child("display_name");
        user.Subscribe(identity =>
        {
            // The id is the last part of the database path, so without one there is nowhere to
            // write the name.
            if (identity?.Uid is not { Length: > 0 } uid)
                return;
            names.Child(uid).SetValueAsync(identity.DisplayName).LogErrors();
            if (!string.IsNullOrWhiteSpace(GameCentreName))
            {
                // A game centre name takes precedence over the account's name, and a generated
                // name is used only if both are blank. The comparison matters if a new name is
                // reported to this handler again: without it, the handler would keep setting the
                // same name.
                if (GameCentreName != identity.DisplayName)
                    user.SetDisplayNameAsync(GameCentreName).LogErrors();
            }
            else if (string.IsNullOrWhiteSpace(identity.DisplayName))
            {
                user.SetDisplayNameAsync(GameNickGenerator.Generate()).LogErrors();
            }
        });
    }
}
