using Backend;
using Modules.Deeplinks;
using Modules.Init;
using Orvo.Core.Utility;

namespace Ostra.Cloud.Firebase;

/// <summary>Signs in at every start: to the account that is still open, to the one that a link names, or to this
/// device's own. Then publishes every change of the learner.</summary>
public sealed class StartupSignIn(global::Backend.Cloud cloud)
{
    private const string LinkPrefix = "login-token/";
    private const int NewUserWindowMilliseconds = 1000;

    private readonly AuthenticatedUser _authenticatedUser = new() { Rename = cloud.Accounts.SetNameAsync };
    private string _schema = "";

    /// <summary>Signs in, and returns the learner, who may change later. If that fails, nobody is signed in at first,
    /// and it is tried again in the background.</summary>
    public async Task<IAuthenticatedUser> InitFirebaseAuthenticatedUser()
    {
        var services = ServiceManager.ResolveFor<IAuthenticatedUser>();
        var configuration = await services.Service<IFirebaseConfiguration>();
        _schema = configuration.SchemaVersion;
        await SignInByLink(services);
        cloud.Accounts.StateChanged += AuthOnStateChanged;
        AuthOnStateChanged();
        if (_authenticatedUser.Value is null)
            await SignInDevice(services, configuration);
        if (_authenticatedUser.Value is null
            && (configuration.AutomaticAnonymousLogin || configuration.AutomaticAnonymousSignup))
        {
            cloud.RetryWhile(
                () => _authenticatedUser.Value is null, () => SignInDevice(services, configuration)).LogErrors();
        }

        _authenticatedUser.Subscribe(
            static user => Log.Attention($"User: {user?.CommonUserId}"), ObservableSubscription.Hot);
        return _authenticatedUser;
    }

    /// <summary>Signs in by the token in a link. Ignored if a learner is signed in, since any web page may contain such
    /// a link.</summary>
    private async Task SignInByLink(ServiceManager.Resolver services)
    {
        try
        {
            if (!ServiceManager.HasRecipeFor(typeof(ILaunchUrlProvider)))
            {
                Log.Warning("ILaunchUrlProvider recipe not found, authentication by token will be disabled.");
                return;
            }

            var url = await (await services.Service<ILaunchUrlProvider>()).GetLaunchUrl();
            if (url?.StartsWith(LinkPrefix, StringComparison.Ordinal) != true || cloud.Accounts.CurrentUser is not null)
                return;
            await (await services.Service<IAuthenticationService>()).SignInWithToken(url[LinkPrefix.Length..]);
            // The link is used up, and opens no page.
            (await services.Service<Deeplinks>()).Deeplink.Value = null;
        }
        catch (Exception error)
        {
            Log.Error($"Error authenticating with login-token: {error}");
        }
    }

    /// <summary>Signs in to this device's own account, or creates one.</summary>
    private async Task SignInDevice(ServiceManager.Resolver services, IFirebaseConfiguration configuration)
    {
        var device = await services.Service<AuthenticatedDevice>();
        var authentication = await services.Service<IAuthenticationService>();
        var former = cloud.Accounts.LocalFileUser;
        try
        {
            if (configuration.AutomaticAnonymousLogin && device.StoredIdentity?.uid is { Length: > 0 } uid)
            {
                Log.Message("Logging in with Device Token");
                await authentication.Authenticate(uid, true);
            }
            else if (configuration.AutomaticAnonymousSignup)
            {
                var identity = await SignUp(authentication, former?.Uid);
                Log.Attention("Creating Device Token");
                if (identity?.Uid is { } newUid)
                    device.SaveIdentity(newUid, version: 2);
            }

            if (former?.DisplayName is { Length: > 0 } name && cloud.Accounts.CurrentUser?.Uid == former.Uid)
                await cloud.Accounts.SetNameAsync(name);
        }
        catch (CloudException error)
            when (error.Code == CloudError.PermissionDenied && device.StoredIdentity is not null)
        {
            // The learner has left this account, or changed its password, so that only the password opens it.
            Log.Message("The device no longer opens its account, and begins anew.");
            device.DeleteIdentity();
            await SignInDevice(services, configuration);
        }
        catch (Exception error)
        {
            Log.Failure(error);
        }
    }

    /// <summary>Creates an account for this device.</summary>
    /// <param name="formerUid">The id of the account in this device's local file, if its progress was there before. The
    /// new account keeps it.</param>
    private static async Task<IUserIdentity?> SignUp(IAuthenticationService authentication, string? formerUid)
    {
        if (formerUid is not null)
        {
            try
            {
                return await authentication.Authenticate(formerUid, true);
            }
            catch (CloudException error) when (error.Code == CloudError.PermissionDenied)
            {
                Log.Message($"[User] Account {formerUid} is in this cloud already, and needs its password.");
            }
        }

        return await authentication.Authenticate(UniqueIdentifier.Generate(), true);
    }

    private static bool IsNew(CloudUser user) => FirebaseAuthenticationService.ConsumeNewUserHack() switch
    {
        NewUserHackType.MarkAsNew => true,
        NewUserHackType.CheckIfNew =>
            // If the times are in the wrong order, the cast gives a huge number, and the user isn't new.
            (ulong)(user.LastSignInMilliseconds - user.CreatedMilliseconds) < NewUserWindowMilliseconds,
        _ => false,
    };

    private void AuthOnStateChanged()
    {
        if (cloud.Accounts.CurrentUser is { } user)
        {
            UserIdentity identity = new()
            {
                Email = user.Email, Uid = user.Uid, DisplayName = user.DisplayName, IsNew = IsNew(user),
            };
            _authenticatedUser.Value = identity;
            WriteUserIdMap(identity).LogErrors();
        }
        else
        {
            _authenticatedUser.Value = null;
        }

        cloud.Recorder.SetUserId(_authenticatedUser.Value?.CommonUserId ?? "");
    }

    /// <summary>Stores the account under the id that the learner can read, so that support finds it.</summary>
    private async Task WriteUserIdMap(UserIdentity identity)
    {
        try
        {
            await cloud.Database.Root.Child(_schema).Child("user_ids").Child(identity.CommonUserId)
                .SetValueAsync(identity.Uid);
        }
        catch (CloudException error)
        {
            Log.Warning($"[User] Support can't find the id {identity.CommonUserId}: {error.Message}");
        }
    }
}
