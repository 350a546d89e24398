using System.Collections.Concurrent;

namespace Backend;

/// One tree of nodes, with those who listen to it. All state but the table of handlers belongs to the cloud's thread.
public sealed class Database
{
    private readonly Cloud _cloud;
    private readonly NodeStore _nodes;
    private readonly List<Listener> _listeners = [];
    private readonly ConcurrentDictionary<(string Event, string Path, Delegate Handler), Listener> _byHandler = [];

    /// Writes that wait for the network: this device sees them already.
    private readonly List<IReadOnlyList<NodeWrite>> _waiting = [];

    internal Database(Cloud cloud, NodeStore nodes, string name, string host)
    {
        (_cloud, _nodes, Name, Host) = (cloud, nodes, name, host);
        Root = new DatabaseReference(this, []);
    }

    public DatabaseReference Root { get; }

    /// What the file calls it.
    internal string Name { get; }

    /// What addresses call it.
    internal string Host { get; }

    internal Task<DataSnapshot> Read(string[] path) => _cloud.Ask($"read {NodePath.Join(path)}", Offline.Waits, () =>
    {
        CheckRead(path);
        return Snapshot(path, _nodes.Read(Name, path));
    });

    /// All or nothing.
    internal Task Write(IReadOnlyList<NodeWrite> writes, bool asOperator = false) => _cloud.Ask(
        $"write {string.Join(", ", writes.Select(w => NodePath.Join(w.Path)))}", Offline.Waits,
        () =>
        {
            try
            {
                return _cloud.Commit(() => Store(writes, asOperator));
            }
            finally
            {
                if (_waiting.Remove(writes))
                    Show();
            }
        },
        whileWaiting: () =>
        {
            _waiting.Add(writes);
            Show();
        });

    internal Task<DataSnapshot> Change(string[] path, Func<object?, TransactionResult> change) =>
        _cloud.Ask($"transaction {NodePath.Join(path)}", Offline.Waits, () => _cloud.Commit(() =>
        {
            CheckRead(path);
            var result = change(_nodes.Read(Name, path));
            if (result.IsAborted)
                throw new CloudException(CloudError.Aborted, "The transaction was aborted.");
            NodeWrite write = new(path, Tree.Normalise(result.Value));
            Store([write], asOperator: false);
            return Snapshot(path, write.Value);
        }));

    /// For the cloud's own services, inside a commit.
    internal object? Look(ReadOnlySpan<string> path) => _nodes.Read(Name, path);

    /// Everything that belongs to a user, inside a commit. Others may have nodes of the same name among their own.
    internal void RemoveOwned(string uid) => Store(
        [
            .. Access.OwnedBy(uid).SelectMany(o => _nodes.Find(Name, o.Above, o.Name))
                .Select(static path => new NodeWrite(path, null))
                .Where(removal => Access.MayWrite(_nodes, Name, uid, removal)),
        ],
        asOperator: true);

    internal bool Store(IReadOnlyList<NodeWrite> writes, bool asOperator)
    {
        foreach (var write in writes)
        {
            if (!asOperator && !Access.MayWrite(_nodes, Name, _cloud.Accounts.CurrentUser?.Uid, write))
                throw Refused(write.Path, "written");
            _nodes.Write(Name, write);
        }

        _cloud.Commits.Add(Name, writes);
        return true;
    }

    /// A handler is heard once for each node and event, however often it is added.
    internal void Add(string what, Delegate handler, Listener listener)
    {
        Remove(what, handler, listener.Path);
        var name = NodePath.Join(listener.Path);
        _byHandler[(what, name, handler)] = listener;
        _cloud.Ask($"listen {name}", Offline.Waits, () => _cloud.CatchUp(() =>
        {
            if (listener.IsRemoved)
                return false;
            CheckRead(listener.Path);
            _listeners.Add(listener);
            listener.Begin(_nodes.Read(Name, listener.Path), _waiting);
            return true;
        })).ContinueWith(
            failed => listener.Fail(failed.Exception?.InnerException), TaskContinuationOptions.OnlyOnFaulted);
    }

    /// Removing what was never added does nothing.
    internal void Remove(string what, Delegate handler, string[] path)
    {
        if (!_byHandler.TryRemove((what, NodePath.Join(path), handler), out var listener))
            return;
        listener.IsRemoved = true;
        _cloud.Ask("stop listening", Offline.Works, () => _listeners.Remove(listener));
    }

    internal void Post(Action raise) => _cloud.Post(raise);

    /// Somebody has committed this, perhaps this device.
    internal void Hear(IReadOnlyList<NodeWrite> writes) => Tell(
        listener => writes.Any(w => NodePath.Touch(w.Path, listener.Path)),
        listener => Tree.After(listener.Stored, listener.Path, writes));

    /// Too much has happened to tell it one by one.
    internal void HearAnew() => Tell(static _ => true, listener => _nodes.Read(Name, listener.Path));

    /// Waiting writes or the user have changed.
    internal void Show() => Tell(static _ => true, static listener => listener.Stored);

    /// Whoever may no longer read a node hears so, and nothing more.
    private void Tell(Func<Listener, bool> concerns, Func<Listener, object?> stored) => _listeners.RemoveAll(listener =>
    {
        if (!concerns(listener))
            return false;
        if (!MayRead(listener.Path))
        {
            listener.Fail(Refused(listener.Path, "read"));
            return true;
        }

        listener.Hear(stored(listener), _waiting);
        return false;
    });

    private void CheckRead(string[] path)
    {
        if (!MayRead(path))
            throw Refused(path, "read");
    }

    private bool MayRead(string[] path) => Access.MayRead(_nodes, Name, _cloud.Accounts.CurrentUser?.Uid, path);

    private static CloudException Refused(string[] path, string what) =>
        new(CloudError.PermissionDenied, $"Permission denied: \"{NodePath.Join(path)}\" can't be {what} from here.");

    private DataSnapshot Snapshot(string[] path, object? value) => new(new DatabaseReference(this, path), value);
}
