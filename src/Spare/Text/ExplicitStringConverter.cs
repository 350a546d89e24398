/*
 * Finds texts in the given dictionary itself, but values in a reversed table built once, at
 * construction.
 */
using Orvo.Core.Extensions.Collections;

namespace Orvo.Core.Utility;

/// <summary>Converts between values and texts by a table.</summary>
public sealed class ExplicitStringConverter<T>(IDictionary<T, string> objectToString) where T : notnull
{
    private readonly Dictionary<string, T> _stringToObject = objectToString.Reversed();

    public string this[T value] => objectToString[value];

    /// <summary>
    /// Throws KeyNotFoundException for an unknown text; ContainsKey tests for it first.
    /// </summary>
    public T this[string text] => _stringToObject[text];

    public bool ContainsKey(T value) => objectToString.ContainsKey(value);

    public bool ContainsKey(string text) => _stringToObject.ContainsKey(text);
}
