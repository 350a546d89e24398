namespace Backend;

/// <summary>Hears the whole node whenever it is another.</summary>
internal sealed class ValueListener(Database database, string[] path, Action<DatabaseEvent> handler)
    : Listener(database, path, handler)
{
    protected override void First(object? value) => Raise(value);

    protected override void Next(object? before, object? value) => Raise(value);
}
