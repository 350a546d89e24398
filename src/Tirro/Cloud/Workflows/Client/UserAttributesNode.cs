/*
 * Offers the attributes of the signed-in learner in two forms, where the typed record is a view
 * built on the untyped node. Read gets that node through ServiceManager, so it relies on the
 * recipe for CreateObservable.
 */
using Backend;
using Modules.Init;
using Tamsil.Firebase;

namespace Modules.CloudWorkflows;

/// <summary>Registers the attributes of the learner who is signed in: as a node of the cloud, and as a
/// record.</summary>
internal static class UserAttributesNode
{
    public static void CreateRecipe()
    {
        ServiceManager.AddRecipe(CreateObservable);
        ServiceManager.AddRecipe(Read);
    }

    private static async Task<IDisposableMutableObservable<FirebaseNodeState>> CreateObservable()
    {
        var services = ServiceManager.ResolveFor<FirebaseNodeState>();
        var (configuration, cloud, user) = await services.Async<IWorkflowConfiguration, Cloud, IAuthenticatedUser>();
        var all = cloud.FromUrl(configuration.DatabaseUrl).Child("attributes");
        // The reference is derived from the user, so it changes with the learner, and is null
        // while the Uid is null or empty.
        return FirebaseMutableObservable.FromDatabaseReference(
            user.Cursor(learner => string.IsNullOrEmpty(learner?.Uid) ? null : all.Child(learner.Uid)));
    }

    private static async Task<IMutableObservable<UserAttributes>> Read() =>
        FirebaseSchema.TypedFromVariant<UserAttributes>(
            await ServiceManager.DependOn<IDisposableMutableObservable<FirebaseNodeState>>(typeof(UserAttributes)));
}
