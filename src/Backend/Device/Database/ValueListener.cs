namespace Backend;

/// <summary>Listens for any change of a node, and reports its whole value.</summary>
internal sealed class ValueListener(Database database, string[] path, Action<DatabaseEvent> handler)
    : Listener(database, path, handler)
{
    protected override void OnFirst(object? value) => Raise(value);

    protected override void OnChanged(object? before, object? value) => Raise(value);
}
