/*
 * Mirrors the signed-in user's attributes between memory and one cloud node per user id. Begin
 * builds the object and lets the user subscription drive Follow, which moves the listener to the
 * matching node. Cloud events arrive through Read and local edits through Swap; both end in Show,
 * which holds the value and notifies the observer.
 */
using Backend;
using Modules.Init;

namespace Modules.CloudWorkflows;

using Orvo.Core;

/// The attributes of whoever is signed in, as they stand in the cloud.
public sealed class UserAttributesNode : IMutableObservable<UserAttributes>
{
    private DatabaseReference? _node;

    public UserAttributes Value { get; private set; } = new();

    public Action<UserAttributes>? OnValueChanged { get; set; }

    public static void CreateRecipe() => ServiceManager.AddRecipe(Begin);

    public void Swap(Func<UserAttributes, UserAttributes> updateFunction) => Swap(updateFunction, null);

    /// The cloud hears only what has changed; it may know more of a learner than is read here.
    public void Swap(Func<UserAttributes, UserAttributes> updateFunction, Action? completion)
    {
        // The old members are copied before the function runs, so the comparison still works if it
        // alters the object in place.
        var (before, after) = (Members(Value), updateFunction(Value));
        KeyValuePair<string, object?>[] changes =
            [.. Members(after).Where(member => !Equals(before[member.Key], member.Value))];
        Show(after);
        // The write isn't awaited, so completion doesn't mean that the cloud has the change.
        // Without a node, the change stays in memory until Follow clears it.
        if (changes.Length > 0 && _node is not null)
            _ = Write(_node, changes);
        completion?.Invoke();
    }

    private static async Task<IMutableObservable<UserAttributes>> Begin()
    {
        var services = ServiceManager.ResolveFor<UserAttributes>();
        var (cloud, identity, user) = await services.Async<Cloud, IAppIdentityConfiguration, IAuthenticatedUser>();
        UserAttributesNode attributes = new();
        var all = cloud.Workflows.Root.Child(identity.WorkflowStoragePath).Child("attributes");
        user.Subscribe(
            known => attributes.Follow(string.IsNullOrEmpty(known?.Uid) ? null : all.Child(known.Uid)),
            ObservableSubscription.Hot);
        return attributes;
    }

    private static async Task Write(DatabaseReference node, KeyValuePair<string, object?>[] changes)
    {
        try
        {
            await node.UpdateChildrenAsync(changes);
        }
        catch (CloudException error)
        {
            Log.Warning($"The learner's attributes were not written: {error.Message}");
        }
    }

    /// <summary>
    /// These keys become the child names in the cloud, so they must match the literals in Read.
    /// </summary>
    private static Dictionary<string, object?> Members(UserAttributes a) => new()
    {
        [nameof(a.email)] = a.email, [nameof(a.fcm)] = a.fcm,
        [nameof(a.utm_campaign)] = a.utm_campaign, [nameof(a.utm_source)] = a.utm_source,
        [nameof(a.utm_term)] = a.utm_term, [nameof(a.utm_content)] = a.utm_content,
    };

    private void Follow(DatabaseReference? node)
    {
        if (Equals(node, _node))
            return;
        _node?.ValueChanged -= Read;
        _node = node;
        // Cleared before the new listener is attached, so that the previous user's values don't
        // remain and newly delivered ones aren't erased.
        Show(new());
        node?.ValueChanged += Read;
    }

    private void Read(DatabaseEvent told)
    {
        if (told.Snapshot is not { } node)
            return;
        Show(new()
        {
            email = Text("email"), fcm = Text("fcm"),
            utm_campaign = Text("utm_campaign"), utm_source = Text("utm_source"),
            utm_term = Text("utm_term"), utm_content = Text("utm_content"),
        });

        // A missing child or one that isn't a string becomes null.
        string? Text(string name) => node.Child(name).Value as string;
    }

    private void Show(UserAttributes attributes)
    {
        if (attributes == Value)
            return;
        Value = attributes;
        OnValueChanged?.Invoke(attributes);
    }
}
