using Microsoft.Data.Sqlite;

namespace Backend;

/// Operations of the cloud that are called by name with a map. The caller's uid goes with the call.
public sealed class Functions
{
    private readonly Cloud _cloud;
    private readonly Dictionary<string, Func<SqliteConnection, DataSnapshot, object?>> _functions;

    internal Functions(Cloud cloud)
    {
        _cloud = cloud;
        _functions = new()
        {
            ["authentication_getToken"] = (connection, call) => new Dictionary<string, object?>
            {
                ["token"] = cloud.Accounts.IssueToken(connection, Text(call, "uid"), Text(call, "secret")),
            },
            // Knowing a device must not be enough to learn whose it is.
            ["authentication_getUserIdForDevice"] = (_, _) =>
                throw new CloudException(CloudError.PermissionDenied, "Users can't be looked up by device."),
        };
    }

    /// The answer, read like a node of the database.
    public Task<DataSnapshot> CallAsync(string name, IEnumerable<KeyValuePair<string, object?>>? data = null)
    {
        if (_cloud.IsOffline)
            return Task.FromException<DataSnapshot>(new CloudException(CloudError.Network, "The function can't be reached."));
        return _cloud.Run(connection =>
        {
            if (!_functions.TryGetValue(name, out var function))
                throw new CloudException(CloudError.NotFound, $"There is no function \"{name}\".");
            return Snapshot(Tree.Normalise(function(connection, Snapshot(Tree.Normalise(data)))));
        });
    }

    private DataSnapshot Snapshot(object? value) => new(_cloud.Database.Root, value);

    private static string? Text(DataSnapshot call, string name) => call.Child(name).Value as string;
}
