namespace Backend.Tests;

/// <summary>Reads a node, and joins its values to a line.</summary>
public sealed class LineReader(Action? hasEnded = null) : INodeReader
{
    private readonly List<string> _lines = [];

    public void Add(ReadOnlySpan<char> path, NodeValue value) =>
        _lines.Add($"{path}={value.Text}{(value.IsTrue ? "yes" : "")}");

    public object End()
    {
        hasEnded?.Invoke();
        return string.Join(' ', _lines);
    }
}
