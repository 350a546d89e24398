/*
 * Waits for the profile service, the id provider and a profile node that isn't null, then writes
 * the installation's id to that node under firebase/instance-id.
 */
using Modules.Init;

namespace Ostra.Cloud.Firebase;

public static class FirebaseInstanceHelper
{
    /// Notes in the learner's profile on which installation they play.
    public static async Task SaveInstanceIdsToProfile()
    {
        var profile = await ServiceManager.Get<FirebaseUserProfile>();
        var installation = await ServiceManager.Get<IFirebaseServiceIdProvider>();
        var node = await profile.WaitFor(static known => known is not null);
        await node!.Child("firebase/instance-id").SetValueAsync(installation.ServiceId);
    }
}
