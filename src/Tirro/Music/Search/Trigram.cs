using System.Text.RegularExpressions;

namespace Modules.Content.Search;

/// <summary>Three consecutive characters of a text. A keyword becomes a single trigram: its hash and a 0, which no text
/// contains.</summary>
public readonly partial record struct Trigram(char c1, char c2, char c3)
{
    [GeneratedRegex(@"\s+")]
    private static partial Regex Spaces { get; }

    /// <summary>Returns the trigrams of all words, including their borders.</summary>
    public static IEnumerable<Trigram> FromString(string? phrase)
    {
        if (string.IsNullOrEmpty(phrase))
            yield break;
        var text = $"  {Spaces.Replace(phrase.Trim(), "  ").ToLowerInvariant()} ";
        for (var i = 1; i <= text.Length - 2; i++)
            yield return new(text[i - 1], text[i], text[i + 1]);
    }

    /// <summary>Returns the trigram of a keyword, which doesn't depend on its case.</summary>
    public static Trigram FromKeyword(string keyword)
    {
        // Differs from run to run, which doesn't matter, since the index isn't stored.
        var hash = keyword.ToLowerInvariant().GetHashCode();
        return new((char)(hash % 65535), (char)(hash / 65536), '\0');
    }

    /// <summary>Whether the trigram contains a text. Always false for a keyword, even if its hash looks like
    /// letters.</summary>
    public bool Contains(string part) => c3 != '\0' && ToString().Contains(part, StringComparison.Ordinal);

    public override string ToString() => string.Concat([c1, c2, c3]);
}
