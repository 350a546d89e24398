namespace Backend;

/// <summary>What a call brings along, or what it is answered with.</summary>
/// <param name="number">The same when a change is asked for again; none for what may be done twice.</param>
/// <param name="first">All changes with lower numbers were answered.</param>
/// <param name="length">Bytes on its way; none within a process.</param>
internal readonly struct CallData(object? data, long number = 0, long first = 0, int length = 0)
{
    public int Length => length;

    public long CallNumber => number;

    public long FirstOpen => first;

    public object? this[string name] => Tree.At(data, [name]);

    /// <summary>Empty if there is no such text.</summary>
    public string Text(string name) => this[name] as string ?? "";

    public long Number(string name) => this[name] is long number ? number : 0;

    /// <summary>Values must be as the database knows them; missing ones are left out.</summary>
    public static SortedDictionary<string, object> Of(params ReadOnlySpan<(string Name, object? Value)> members)
    {
        SortedDictionary<string, object> map = new(Tree.KeyOrder);
        foreach (var (name, value) in members)
            if (value is not null)
                map[name] = value;
        return map;
    }
}
