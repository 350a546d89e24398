namespace Backend;

/// What somebody calls a function with.
internal readonly struct CallData(object? data)
{
    public object? this[string name] => Tree.At(data, [name]);

    /// Empty if there is no such text.
    public string Text(string name) => this[name] as string ?? "";
}
