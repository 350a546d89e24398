using System.Globalization;
using System.Text;

namespace Orvo.Core.Extensions;

/// <summary>Helpers for text, digests, numbers and dates.</summary>
public static partial class Extensions
{
    [ThreadStatic]
    private static StringBuilder? _snakeCaseBuilder;

    /// <summary>Converts to lower-case words joined by "_". A new word begins where a lower-case letter is followed by
    /// another kind of character.</summary>
    public static string ToSnakeCase(this string camelCase)
    {
        var builder = (_snakeCaseBuilder ??= new StringBuilder()).Clear();
        builder.EnsureCapacity(2 * camelCase.Length);
        var afterLower = false;
        foreach (var c in camelCase)
        {
            var isLetter = char.IsLetter(c);
            var isLower = isLetter && char.IsLower(c);
            if (isLetter && !isLower && afterLower)
                builder.Append('_');
            builder.Append(isLetter ? char.ToLowerInvariant(c) : c);
            afterLower = isLower;
        }

        return builder.ToString();
    }

    /// <summary>Converts to words joined by "_". Every upper-case letter but the first begins a new word.</summary>
    public static string ToUnderscoreCase(this string str) =>
        string.Concat(str.Select((c, i) => i > 0 && char.IsUpper(c) ? $"_{c}" : c.ToString())).ToLower();

    public static string ToPascalCase(this string str) =>
        CultureInfo.InvariantCulture.TextInfo.ToTitleCase(str.Replace('_', ' ')).Replace(" ", "");

    /// <summary>Returns the title without a leading "the", for sorting.</summary>
    public static string SortableTitle(this string title) =>
        title.Length > 4 && title.StartsWith("the", StringComparison.OrdinalIgnoreCase) && char.IsWhiteSpace(title[3])
            ? title[4..].Trim()
            : title;

    /// <summary>Splits a text at each character of the separator. Called by its class, since <see cref="string"/> has a
    /// method of this name, which splits at the whole separator.</summary>
    public static string[] Split(string str, string separator) => str.Split(separator.ToCharArray());

    public static bool ContainsCaseInsensitive(this string input, string keyword) =>
        input.Contains(keyword, StringComparison.OrdinalIgnoreCase);

    /// <summary>Reduces every run of this character to one.</summary>
    public static string RemoveAdjacent(this string s, char c) =>
        string.Concat(s.Where((x, i) => x != c || i == 0 || s[i - 1] != c));

    /// <summary>Reduces every run of equal characters to one.</summary>
    public static string RemoveAdjacentChars(this string s) =>
        string.Concat(s.Where((x, i) => i == 0 || s[i - 1] != x));

    /// <summary>Formats a JSON text with line breaks and indents.</summary>
    public static string ToPrettyJson(this string str)
    {
        const string unit = "      ";
        StringBuilder pretty = new();
        var level = 0;
        for (var i = 0; i < str.Length; i++)
        {
            if (str[i] == '"')
            {
                var end = str.IndexOf('"', i + 1);
                if (end < 0)
                    throw new IndexOutOfRangeException("The text ends inside a string.");
                pretty.Append(str, i, end - i);
                i = end;
            }

            var c = str[i];
            if (c is '[' or '{')
                level++;
            if (c is ']' or '}')
                NewLine(--level);
            if (c != ' ')
                pretty.Append(c);
            if (c is ',' or '[' or '{')
                NewLine(level);
        }

        return pretty.ToString();

        void NewLine(int indent) => pretty.Append('\n').Insert(pretty.Length, unit, Math.Max(0, indent));
    }

    public static string Join<T>(this string delimiter, IEnumerable<T> items, Func<T, string?>? toString = null) =>
        string.Join(delimiter, items.Select(toString ?? Text));

    public static string Join<K, V>(
        this string delimiter, IReadOnlyDictionary<K, V> dictionary, Func<K, string?>? keyToString = null,
        Func<V, string?>? valueToString = null) =>
        string.Join(delimiter, dictionary.Select(
            pair => $"{(keyToString ?? Text)(pair.Key)}:{(valueToString ?? Text)(pair.Value)}"));

    public static string ToContentString<K, V>(this IEnumerable<KeyValuePair<K, V>> dictionary) =>
        "[" + string.Join(", ", dictionary.Select(pair => $"'{pair.Key}':'{Text(pair.Value) ?? "null"}'")) + "]";

    private static string? Text<T>(T value) => value?.ToString();
}
