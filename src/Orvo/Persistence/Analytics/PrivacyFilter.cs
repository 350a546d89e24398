using System.Text.RegularExpressions;
using Modules.Deeplinks;

namespace Orvo.Remoting.Analytics;

/// <summary>What learners search for, open and run into is reported, but not who they are: their name, addresses of
/// mail and what opens an account are struck out of every text.</summary>
public sealed partial class PrivacyFilter
{
    private const string Redacted = "***";

    /// <summary>Folders of a learner are mostly named after them.</summary>
    private static readonly string Home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);

    private volatile Regex? _name;

    /// <summary>Whoever has left is still nobody's business.</summary>
    public static void SetLearner(IUserIdentity? learner)
    {
        // One letter is an initial, or a chord.
        string[] names = [.. (learner?.DisplayName ?? "").Split((char[]?)null).Where(static word => word.Length > 1)];
        if (names.Length > 0)
        {
            Stage.GetState<PrivacyFilter>()._name = new(
                $@"(?:(?<!\p{{L}})|(?<=%[0-9A-F]{{2}}))(?:{string.Join('|', names.SelectMany(Spellings))})(?!\p{{L}})",
                RegexOptions.IgnoreCase | RegexOptions.CultureInvariant);
        }
    }

    public static string Redact(string text)
    {
        text = Address().Replace(Deeplinks.WithoutCode(text), Redacted);
        if (Home.Length > 1)
            text = text.Replace(Home, "~");
        return (Stage.Current is null ? null : Stage.GetState<PrivacyFilter>()._name)?.Replace(text, Redacted) ?? text;
    }

    public static Dictionary<string, object?> Redact(Dictionary<string, object?> parameters) =>
        parameters.ToDictionary(static pair => pair.Key, static pair => RedactValue(pair.Value));

    public static object? RedactValue(object? value) => value is string text ? Redact(text) : value;

    /// <summary>As it is, and as links have it.</summary>
    private static IEnumerable<string> Spellings(string name) =>
        new[] { name, Uri.EscapeDataString(name) }.Distinct().Select(Regex.Escape);

    /// <summary>Unfinished ones as well: searching begins while somebody types. It looks at each word once, however
    /// long.</summary>
    [GeneratedRegex(@"(?<![\w.+%'-])[\w.+%'-]+(?:@|%40)[\w.-]*")]
    private static partial Regex Address();
}
