/*
 * Ties the learner's stored profile to the local model while this device owns the session.
 * StartStep begins to apply queued model updates and starts Follow, which waits for the profile,
 * then for the session, and subscribes to each. Profile nodes go straight to Sync, while session
 * changes go through UpdateSession, which sets or clears the node and then raises a login event.
 * DestroyStep unhooks the updates and clears the node.
 */
using Modules.Init;
using Ostra.Cloud.Firebase;
using Tirro.Model;

namespace Tirro.Shell;

using Orvo.Core;

/// The heart of the application: keeps the learner's model in step with the profile, for as long as this device may.
public sealed class TirroLogic : BasicBehaviour
{
    private ProfileSync? _sync;

    public static TirroLogic? Instance { get; private set; }

    /// Another device has taken over, or this one has it back.
    public SceneEvent LoginOnAnotherDevice { get; } = new();

    public SceneEvent LoginOnThisDevice { get; } = new();

    /// <summary>
    /// Created at first use. DestroyStep therefore checks the field, as the property would create a
    /// sync only to clear it.
    /// </summary>
    public ProfileSync Sync => _sync ??= new(CoreModelLocator.CoreModel);

    internal static void Reset() => Instance = null;

    protected override void WakeStep() => Instance = this;

    protected override void StartStep()
    {
        // Applies what was queued before the handler below is attached, since nothing here was
        // told of those updates.
        MutableObservable.ApplyUpdateBatch();
        // Every batch is applied at the end of the frame in which it began.
        MutableObservable.OnUpdateQueued += ApplyLater;
        _ = Follow();
    }

    protected override void DestroyStep()
    {
        MutableObservable.OnUpdateQueued -= ApplyLater;
        if (_sync is not null)
            _ = _sync.SetProfileNode(null);
    }

    private static void ApplyLater() => EngineLast.ExecuteInLateUpdate(MutableObservable.ApplyUpdateBatch);

    private async Task Follow()
    {
        var profile = await ServiceManager.DependOn<FirebaseUserProfile>(typeof(TirroLogic));
        profile.Subscribe(node => Guard(Sync.SetProfileNode(node)), ObservableSubscription.Hot);
        var session = await ServiceManager.DependOn<IExclusiveSession>(typeof(TirroLogic));
        session.Subscribe(state => Guard(UpdateSession(state.IsOwner, state.Session, profile)), ObservableSubscription.Hot);
    }

    private async Task UpdateSession(bool isThisDevice, SessionDescriptor session, FirebaseUserProfile profile)
    {
        Log.Attention(
            $"Session owner {(isThisDevice ? "THIS " : "OTHER")} {session.deviceName}, {session.deviceModel} ({session.owner}) at {session.timestamp}");
        // Awaited before the events, so their listeners find the node already set or cleared. An
        // account without an email raises no event when another device takes over.
        await Sync.SetProfileNode(isThisDevice ? profile.Value : null);
        if (isThisDevice)
            LoginOnThisDevice.Raise();
        else if ((await ServiceManager.DependOn<IAuthenticatedUser>(typeof(TirroLogic))).Value is { Email.Length: > 0 })
            LoginOnAnotherDevice.Raise();
    }

    /// <summary>
    /// The subscriptions can't await the work, and an exception that leaves an async void method
    /// can end the process, so it is caught and logged here.
    /// </summary>
    private static async void Guard(Task work)
    {
        try
        {
            await work;
        }
        catch (Exception error)
        {
            Log.Error(error.ToString());
        }
    }
}
