namespace Backend;

/// Operations of the cloud that are called by name with a map. The caller's uid goes with the call.
public sealed class Functions
{
    private readonly Cloud _cloud;
    private readonly Dictionary<string, Func<CallData, object?>> _functions;

    internal Functions(Cloud cloud, Scheduler scheduler)
    {
        _cloud = cloud;
        _functions = new()
        {
            ["authentication_getToken"] = call => new Dictionary<string, object?>
            {
                ["token"] = cloud.Accounts.IssueToken(call.Text("uid"), call.Text("secret")),
            },
            // Knowing a device must not be enough to learn whose it is.
            ["authentication_getUserIdForDevice"] = _ =>
                throw new CloudException(CloudError.PermissionDenied, "Users can't be looked up by device."),
            ["messaging_schedule"] = scheduler.Add,
        };
    }

    public Task<IReadOnlyDictionary<string, object>> CallAsync(
        string name, IEnumerable<KeyValuePair<string, object?>>? data = null)
    {
        CallData call = new(Tree.Normalise(data));
        return _cloud.Ask(name, Offline.Fails, () => _cloud.Commit<IReadOnlyDictionary<string, object>>(() =>
            _functions.TryGetValue(name, out var function)
                ? Tree.Children(Tree.Normalise(function(call))).ToDictionary()
                : throw new CloudException(CloudError.NotFound, $"There is no function \"{name}\".")));
    }
}
