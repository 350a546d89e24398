using System.Text.RegularExpressions;

namespace Orvo.UI.Visual;

/// <summary>Shows an object while a text, such as the current URL, matches a pattern.</summary>
public sealed class UIPatternMatchControl : StringViewModelComponent
{
    /// <summary>The time limit, after which a pattern doesn't match.</summary>
    private static readonly TimeSpan MatchTimeout = TimeSpan.FromMilliseconds(100);

    /// <summary>The pattern of texts for which the target is shown.</summary>
    public string Match { get; set; } = ".*";

    /// <summary>The pattern of texts that are ignored if they don't match <see cref="Match"/>. If empty, no text is
    /// ignored.</summary>
    public string Ignore { get; set; } = ".*";

    /// <summary>Whether the texts that don't match <see cref="Ignore"/> are ignored instead.</summary>
    public bool InvertIgnore { get; set; } = true;

    public bool RequireFullMatches { get; set; } = true;

    public SceneObject? Target { get; set; }

    /// <summary>Shown while the target is hidden.</summary>
    public SceneObject? InverseTarget { get; set; }

    public bool IsMatch(string input, string pattern)
    {
        try
        {
            var match = Regex.Match(input, pattern, RegexOptions.None, MatchTimeout);
            return match.Success && (!RequireFullMatches || match.Length == input.Length);
        }
        catch (RegexMatchTimeoutException)
        {
            return false;
        }
    }

    protected override void ModelDidUpdate(string? newValue)
    {
        var text = newValue ?? "";
        var isMatched = IsMatch(text, Match);
        if (isMatched || Ignore.Length == 0 || IsMatch(text, Ignore) == InvertIgnore)
        {
            Target?.Active = isMatched;
            InverseTarget?.Active = !isMatched;
        }

        base.ModelDidUpdate(newValue);
    }
}
