using Modules.Init;

namespace Ostra.Cloud.Firebase;

using Orvo.Core;

/// <summary>Lets the cloud find this installation through the learner's profile, for example to send
/// notifications.</summary>
public static class FirebaseInstanceHelper
{
    /// <summary>Stores the ids of this installation and of its notifications in the learner's profile, also when they
    /// change. Completes when both are known.</summary>
    public static async Task SaveInstanceIdsToProfile()
    {
        var profile = await ServiceManager.Get<FirebaseUserProfile>();
        var instance = await ServiceManager.Get<FirebaseService.FirebaseInstance>();
        await Task.WhenAll(Save(instance.Id, "instance-id"), Save(instance.Token, "instance-token"));

        async Task Save(IObservable<string?> source, string name)
        {
            await source.WaitFor(static current => current is not null);
            await profile.WaitFor(static current => current is not null);
            source.Subscribe(value => profile.Value?.Child("firebase").Child(name).SetValueAsync(value).LogErrors());
        }
    }
}
