namespace Backend;

/// <summary>Reads the members of a call's data, of an answer or of a notification by their names.</summary>
/// <param name="number">See <see cref="Call.Number"/>; 0 for calls that may be repeated.</param>
/// <param name="lowestUnanswered">The lowest number without an answer: see <see cref="Call.LowestUnanswered"/>.</param>
/// <param name="length">The length of the message in bytes; 0 within a process.</param>
internal readonly struct CallData(object? data, long number = 0, long lowestUnanswered = 0, int length = 0)
{
    public int Length => length;

    public long CallNumber => number;

    public long LowestUnanswered => lowestUnanswered;

    public object? this[string name] => Tree.At(data, [name]);

    /// <summary>Returns a text; empty if there is none with this name.</summary>
    public string GetText(string name) => this[name] as string ?? "";

    public long GetNumber(string name) => this[name] is long number ? number : 0;

    /// <summary>Creates a map from values that nodes can have, see <see cref="Tree"/>. Null values are left
    /// out.</summary>
    public static SortedDictionary<string, object> CreateMap(params ReadOnlySpan<(string Name, object? Value)> members)
    {
        SortedDictionary<string, object> map = new(Tree.KeyOrder);
        foreach (var (name, value) in members)
        {
            if (value is not null)
                map[name] = value;
        }

        return map;
    }
}
