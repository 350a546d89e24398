/*
 * Passes on what the cloud services report, as calls on Sync, scene events and pages to open. The
 * methods that follow a service wait for it and then subscribe until the controller is destroyed,
 * so later changes arrive without another call. FollowProfile hands the profile's node to Sync,
 * and UpdateSession withdraws it while this device doesn't own the session.
 */
using Backend;
using Modules.Geo;
using Modules.Init;
using Orvo.Remoting;
using Orvo.UI;
using Ostra.Cloud.Firebase;

namespace Tirro.Shell;

using Orvo.Core;

/// What the controller hears from the cloud.
public sealed partial class TirroLogic
{
    /// The learner's progress can't be read at the moment. It is tried again by itself.
    public SceneEvent ProfileUnavailable { get; } = new();

    public SceneEvent ProfileLoaded { get; } = new();

    private async Task UpdateGeo()
    {
        try
        {
            await Geo.GetCountryAsync(typeof(TirroLogic));
        }
        catch (InvalidOperationException)
        {
            // It has been logged, and the profile is told the country without it.
        }

        var user = await ServiceManager.DependOn<IAuthenticatedUser>(typeof(TirroLogic));
        SubscribeUntilDestroy(user, static identity =>
        {
            if (identity is not null)
                UpdateProfileOfPlace().LogErrors();
        });
    }

    private static async Task UpdateProfileOfPlace()
    {
        var cloud = await ServiceManager.Get<Cloud>();
        // The user may be gone again by the time the cloud service is there, and the token is
        // asked for in their name.
        if (cloud.Accounts.CurrentUser is null)
            return;
        var token = await cloud.Accounts.GetTokenAsync();
        await (await ServiceManager.Get<Geo>()).RequestUpdateProfiles("tirro", token);
    }

    /// Messages that came before the start are heard, too; the page of the last one comes first.
    private async Task FollowMessages()
    {
        var service = await ServiceManager.DependOn<FirebaseNotificationService>(typeof(TirroLogic));
        SubscribeUntilDestroy(
            service.Message,
            message =>
            {
                if (message.Data.GetValueOrDefault("url") is not { Length: > 0 } url)
                    return;
                // Until the first page is open, the url only decides which page that will be.
                if (AppReadyPromise.IsPending)
                    SetPushMessageFirstPageOverride(url);
                else
                    RouterSingleton.HandleLink(url);
            },
            ObservableSubscription.Cold);
    }

    private async Task FollowProfile()
    {
        try
        {
            // Connected before the first wait, so that nothing Sync reports while the services
            // start is missed.
            Sync.Unavailable += ProfileUnavailable.Raise;
            Sync.Loaded += ProfileLoaded.Raise;
            var profile = await ServiceManager.DependOn<FirebaseUserProfile>(typeof(TirroLogic));
            SubscribeUntilDestroy(profile, node => Sync.SetProfileNode(node).LogErrors());
            var session = await ServiceManager.DependOn<IExclusiveSession>(typeof(TirroLogic));
            SubscribeUntilDestroy(
                session, state => UpdateSession(state.IsOwner, state.Session, profile).LogErrors());
        }
        finally
        {
            // Reached once both subscriptions are made, and also when a wait throws, so that a
            // failure doesn't leave the spinner counted.
            PendingLoadCounter.PopSpinner();
        }
    }

    private async Task UpdateSession(bool isThisDevice, SessionDescriptor session, FirebaseUserProfile profile)
    {
        Log.Attention(
            $"Session owner {(isThisDevice ? "THIS " : "OTHER")} {session.deviceName}, {session.deviceModel} " +
            $"({session.owner}) at {session.timestamp}");
        // Awaited before the events are raised, so that their listeners find the sync already
        // switched.
        await Sync.SetProfileNode(isThisDevice ? profile.Value : null);
        // If this device isn't the owner and the session names none, neither event is raised and
        // the writes aren't given up.
        if (isThisDevice)
        {
            LoginOnThisDevice.Raise();
        }
        else if (session.owner is { Length: > 0 })
        {
            Stage.Of<ProfileWrites>().GiveUp();
            LoginOnAnotherDevice.Raise();
        }
    }
}
