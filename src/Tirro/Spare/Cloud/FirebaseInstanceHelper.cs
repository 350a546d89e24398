/*
 * Writes the installation's id and token below "firebase" in the learner's profile, each once both
 * the value and the profile node are known.
 */
using Modules.Init;

namespace Ostra.Cloud.Firebase;

using Orvo.Core;

public static class FirebaseInstanceHelper
{
    /// <summary>Notes in the learner's profile on which installation they play, and how it is reached.</summary>
    public static async Task SaveInstanceIdsToProfile()
    {
        var profile = await ServiceManager.Get<FirebaseUserProfile>();
        var instance = await ServiceManager.Get<FirebaseService.FirebaseInstance>();
        // Both saves run side by side, so a late token doesn't hold up the id.
        await Task.WhenAll(Save(instance.Id, "instance-id"), Save(instance.Token, "instance-token"));

        async Task Save(IObservable<string?> source, string name)
        {
            var value = await source.WaitFor(static known => known is not null);
            var node = await profile.WaitFor(static known => known is not null);
            await node!.Child("firebase").Child(name).SetValueAsync(value);
        }
    }
}
