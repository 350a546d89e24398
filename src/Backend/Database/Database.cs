using System.Collections.Concurrent;

namespace Backend;

/// One tree of nodes, with those who listen to it. The listeners' state belongs to the cloud's thread.
public sealed class Database
{
    private readonly List<Listener> _listeners = [];
    private readonly ConcurrentDictionary<(string What, string Path, Delegate Handler), Listener> _byHandler = [];

    /// Writes made without a network: seen here at once, and by others later.
    private readonly List<(string[] Path, object? Value)> _pending = [];

    internal Database(Cloud cloud, string name)
    {
        Cloud = cloud;
        Name = name;
        Root = new DatabaseReference(this, []);
    }

    public DatabaseReference Root { get; }

    internal Cloud Cloud { get; }
    internal string Name { get; }
    internal string Host => $"{Name}.cloud.local";

    internal Task<DataSnapshot> Read(string[] path) =>
        Cloud.RunOnline(_ =>
        {
            Check(path, writes: false);
            return new DataSnapshot(new DatabaseReference(this, path), Look(path));
        });

    internal Task Write(IReadOnlyList<(string[] Path, object? Value)> values)
    {
        if (Cloud.IsOffline)
            Cloud.Run(_ =>
            {
                _pending.AddRange(values);
                return Tell(values);
            });
        return Cloud.RunOnline(_ =>
        {
            foreach (var value in values)
                _pending.Remove(value);
            foreach (var (path, _) in values)
                Check(path, writes: true);
            Cloud.Nodes.Write(Name, values);
            return Tell(values);
        });
    }

    internal Task<DataSnapshot> Change(string[] path, Func<object?, TransactionResult> change) => Cloud.RunOnline(_ =>
    {
        Check(path, writes: true);
        var aborted = false;
        var value = Cloud.Nodes.Change(Name, path, before =>
        {
            var result = change(before);
            aborted = result.IsAborted;
            return (!result.IsAborted, Tree.Normalise(result.Value));
        });
        if (aborted)
            throw new CloudException(CloudError.Aborted, "The transaction was aborted.");
        Changed(path);
        return new DataSnapshot(new DatabaseReference(this, path), value);
    });

    /// A handler is heard once for each node and event, however often it is added.
    internal void Add(string what, Delegate handler, Listener listener)
    {
        Remove(what, handler, listener.Path);
        _byHandler[(what, NodePath.Join(listener.Path), handler)] = listener;
        Cloud.Run(_ =>
        {
            try
            {
                Check(listener.Path, writes: false);
                _listeners.Add(listener);
                listener.Begin(Look(listener.Path));
            }
            catch (CloudException error)
            {
                listener.Fail(error);
            }

            return true;
        });
    }

    /// Removing what was never added does nothing.
    internal void Remove(string what, Delegate handler, string[] path)
    {
        if (!_byHandler.TryRemove((what, NodePath.Join(path), handler), out var listener))
            return;
        listener.IsRemoved = true;
        Cloud.Run(_ => _listeners.Remove(listener));
    }

    /// On the cloud's thread: something at this path is another now.
    internal void Changed(string[] path)
    {
        foreach (var listener in _listeners)
            if (!listener.IsRemoved && NodePath.Touch(listener.Path, path))
                listener.Hear(Look(listener.Path));
    }

    private void Check(string[] path, bool writes) =>
        Access.Check(Cloud.Nodes, Name, Cloud.Accounts.CurrentUser, path, writes);

    private bool Tell(IReadOnlyList<(string[] Path, object? Value)> values)
    {
        foreach (var (path, _) in values)
            Changed(path);
        return true;
    }

    /// What is stored, with this device's own waiting writes over it.
    private object? Look(string[] path)
    {
        var value = Cloud.Nodes.Read(Name, path);
        foreach (var (at, written) in _pending)
            if (at.Length <= path.Length && path.AsSpan(0, at.Length).SequenceEqual(at))
                value = Tree.At(written, path.AsSpan(at.Length));
            else if (NodePath.Touch(at, path))
                value = Tree.With(value, at.AsSpan(path.Length), written);
        return value;
    }
}
