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
    /// An event of its own, for the profile can't be read at the moment. It is tried again by itself.
    public SceneEvent ProfileUnavailable { get; } = new();

    private static async Task UpdateGeo()
    {
        await Geo.GetCountryAsync(typeof(TirroLogic));
        var user = await ServiceManager.DependOn<IAuthenticatedUser>(typeof(TirroLogic));
        user.Subscribe(
            static identity =>
            {
                if (identity is not null)
                    Guard(UpdateProfileOfPlace());
            },
            ObservableSubscription.Hot);
    }

    private static async Task UpdateProfileOfPlace()
    {
        var cloud = await ServiceManager.Get<Cloud>();
        if (cloud.Accounts.CurrentUser is null)
            return;
        var token = await cloud.Accounts.GetTokenAsync();
        await (await ServiceManager.Get<Geo>()).RequestUpdateProfiles("tirro", token);
    }

    /// Messages that came before the start are heard, too.
    private static async Task FollowMessages()
    {
        var service = await ServiceManager.DependOn<FirebaseNotificationService>(typeof(TirroLogic));
        service.Message.Subscribe(
            static message =>
            {
                if (message.Data.GetValueOrDefault("url") is { Length: > 0 } url)
                    RouterSingleton.HandleLink(url);
            },
            ObservableSubscription.Cold);
    }

    private async Task FollowProfile()
    {
        try
        {
            Sync.Unavailable += ProfileUnavailable.Raise;
            var profile = await ServiceManager.DependOn<FirebaseUserProfile>(typeof(TirroLogic));
            profile.Subscribe(node => Guard(Sync.SetProfileNode(node)), ObservableSubscription.Hot);
            var session = await ServiceManager.DependOn<IExclusiveSession>(typeof(TirroLogic));
            session.Subscribe(state => Guard(UpdateSession(state.IsOwner, state.Session, profile)), ObservableSubscription.Hot);
        }
        finally
        {
            PendingLoadCounter.PopSpinner();
        }
    }

    private async Task UpdateSession(bool isThisDevice, SessionDescriptor session, FirebaseUserProfile profile)
    {
        Log.Attention(
            $"Session owner {(isThisDevice ? "THIS " : "OTHER")} {session.deviceName}, {session.deviceModel} ({session.owner}) at {session.timestamp}");
        await Sync.SetProfileNode(isThisDevice ? profile.Value : null);
        if (isThisDevice)
            LoginOnThisDevice.Raise();
        else if ((await ServiceManager.DependOn<IAuthenticatedUser>(typeof(TirroLogic))).Value is { Email.Length: > 0 })
            LoginOnAnotherDevice.Raise();
    }
}
