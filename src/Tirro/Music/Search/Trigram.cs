using System.Text.RegularExpressions;

namespace Modules.Content.Search;

/// <summary>Three characters in a row. Keywords become one that no text contains, for its last character is
/// 0.</summary>
public readonly partial record struct Trigram(char c1, char c2, char c3)
{
    [GeneratedRegex(@"\s+")]
    private static partial Regex Spaces { get; }

    /// <summary>Of all words, with their borders.</summary>
    public static IEnumerable<Trigram> FromString(string? phrase)
    {
        if (string.IsNullOrEmpty(phrase))
            yield break;
        var text = $"  {Spaces.Replace(phrase.Trim(), "  ").ToLowerInvariant()} ";
        for (var i = 1; i <= text.Length - 2; i++)
            yield return new(text[i - 1], text[i], text[i + 1]);
    }

    /// <summary>The same for any case.</summary>
    public static Trigram FromKeyword(string keyword)
    {
        var hash = keyword.ToLowerInvariant().GetHashCode();
        return new((char)(hash % 65535), (char)(hash / 65536), '\0');
    }

    /// <summary>Whatever letters a keyword's number may look like, nobody typed them.</summary>
    public bool Contains(string part) => c3 != '\0' && ToString().Contains(part, StringComparison.Ordinal);

    public override string ToString() => string.Concat([c1, c2, c3]);
}
