namespace Backend;

internal enum ChildChange
{
    Added,
    Changed,
    Removed,
}

/// <summary>Calls a handler for each child of a node that is added, changed or removed. Each listener reports only one
/// of these changes.</summary>
internal sealed class ChildListener(Database database, string[] path, ChildChange change, Action<DatabaseEvent> handler)
    : Listener(database, path, handler)
{
    protected override void OnFirst(object? value)
    {
        if (change == ChildChange.Added)
            OnChanged(null, value);
    }

    protected override void OnChanged(object? before, object? value)
    {
        // A removed child is reported with its last value.
        var (from, to) = change == ChildChange.Removed ? (value, before) : (before, value);
        var oldChildren = Tree.Children(from).ToDictionary();
        foreach (var (key, child) in Tree.Children(to))
        {
            if (oldChildren.TryGetValue(key, out var oldChild)
                ? change == ChildChange.Changed && !Tree.AreEqual(oldChild, child)
                : change != ChildChange.Changed)
            {
                Raise(child, key);
            }
        }
    }
}
