using System.Text.RegularExpressions;

namespace Orvo.UI.Visual;

/// <summary>Shows an object while a text, such as the current address, matches a pattern.</summary>
public sealed class UIPatternMatchControl : StringViewModelComponent
{
    /// <summary>The time limit, after which a pattern doesn't match.</summary>
    private static readonly TimeSpan MaxMatch = TimeSpan.FromMilliseconds(100);

    public string Match { get; set; } = ".*";

    public string Ignore { get; set; } = ".*";

    public bool InvertIgnore { get; set; } = true;

    public bool RequireFullMatches { get; set; } = true;

    public SceneObject? Target { get; set; }

    public SceneObject? InverseTarget { get; set; }

    public bool IsMatch(string input, string pattern)
    {
        try
        {
            var match = Regex.Match(input, pattern, RegexOptions.None, MaxMatch);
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
