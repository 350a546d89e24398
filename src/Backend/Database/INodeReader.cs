using System.Globalization;

namespace Backend;

/// <summary>Takes in a node with years in it, value by value, in the order of their paths. Nothing else is made of
/// it.</summary>
public interface INodeReader
{
    /// <param name="path">From the node down.</param>
    void Add(ReadOnlySpan<char> path, NodeValue value);

    /// <summary>What has come of it.</summary>
    object? End();
}

/// <summary>A value as it is kept: a letter for its kind, and a text.</summary>
public readonly ref struct NodeValue(char kind, ReadOnlySpan<char> text)
{
    private readonly ReadOnlySpan<char> _text = text;

    /// <summary>None where it is no text.</summary>
    public ReadOnlySpan<char> Text => kind == 't' ? _text : default;

    public bool IsTrue => kind == 'b' && _text is not "0";

    /// <summary>None for the mark of a list, whose items follow.</summary>
    internal object? Content => kind switch
    {
        't' => _text.ToString(),
        'b' => IsTrue,
        'i' => long.Parse(_text, CultureInfo.InvariantCulture),
        'd' => double.Parse(_text, CultureInfo.InvariantCulture),
        _ => null,
    };
}
