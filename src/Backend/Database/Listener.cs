namespace Backend;

/// Somebody who wants to know what becomes of a node. A removed one hears nothing more, not even what is on its way.
internal abstract class Listener(DatabaseReference reference, string[] path, Action<DatabaseEvent> handler)
{
    private volatile bool _removed;

    public string[] Path => path;

    public bool IsRemoved
    {
        get => _removed;
        set => _removed = value;
    }

    protected DatabaseReference Reference => reference;

    protected object? Last { get; private set; }

    /// The present content comes first.
    public void Begin(object? value)
    {
        Last = value;
        First(value);
    }

    public void Hear(object? value)
    {
        if (Tree.Same(value, Last))
            return;
        var before = Last;
        Last = value;
        Next(before, value);
    }

    public void Fail(CloudException error) => reference.Cloud.Post(() => handler(new(null, error)));

    protected abstract void First(object? value);

    protected abstract void Next(object? before, object? value);

    protected void Raise(DatabaseReference at, object? value) => reference.Cloud.Post(() =>
    {
        if (!_removed)
            handler(new(new DataSnapshot(at, value), null));
    });
}

internal sealed class ValueListener(DatabaseReference reference, string[] path, Action<DatabaseEvent> handler)
    : Listener(reference, path, handler)
{
    protected override void First(object? value) => Raise(Reference, value);

    protected override void Next(object? before, object? value) => Raise(Reference, value);
}

internal enum ChildChange
{
    Added,
    Changed,
    Removed,
}

internal sealed class ChildListener(
    DatabaseReference reference, string[] path, ChildChange change, Action<DatabaseEvent> handler)
    : Listener(reference, path, handler)
{
    protected override void First(object? value)
    {
        if (change == ChildChange.Added)
            Next(null, value);
    }

    protected override void Next(object? before, object? value)
    {
        var old = Tree.Children(before).ToDictionary();
        var now = Tree.Children(value).ToDictionary();
        if (change == ChildChange.Removed)
        {
            foreach (var (key, child) in old)
                if (!now.ContainsKey(key))
                    Raise(Reference.Child(key), child);
            return;
        }

        foreach (var (key, child) in Tree.Children(value))
            if (old.TryGetValue(key, out var known) ? change == ChildChange.Changed && !Tree.Same(known, child) : change == ChildChange.Added)
                Raise(Reference.Child(key), child);
    }
}
