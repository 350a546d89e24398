using System.Text.RegularExpressions;
using Modules.Deeplinks;

namespace Orvo.Remoting.Analytics;

/// <summary>Removes personal data from reported texts: the learner's name, mail addresses, and codes that open an
/// account.</summary>
public sealed partial class PrivacyFilter
{
    private const string Redacted = "***";

    /// <summary>The home folder, whose name is often that of the learner.</summary>
    private static readonly string HomeFolder = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);

    /// <summary>Matches the learner's name. Null until a learner has signed in.</summary>
    private volatile Regex? _namePattern;

    /// <summary>Sets the learner whose name is removed. If null, as after a sign-out, the last name is still
    /// removed.</summary>
    public static void SetLearner(IUserIdentity? learner)
    {
        // A single letter could also be a chord.
        string[] names = [.. (learner?.DisplayName ?? "").Split((char[]?)null).Where(static word => word.Length > 1)];
        if (names.Length > 0)
        {
            // Matches whole words only. In a link, the name can also follow an encoded character such as "%20".
            Stage.GetState<PrivacyFilter>()._namePattern = new(
                $@"(?:(?<!\p{{L}})|(?<=%[0-9A-F]{{2}}))(?:{string.Join('|', names.SelectMany(Spellings))})(?!\p{{L}})",
                RegexOptions.IgnoreCase | RegexOptions.CultureInvariant);
        }
    }

    public static string Redact(string text)
    {
        text = MailAddressPattern().Replace(Deeplinks.RedactSecrets(text), Redacted);
        if (HomeFolder.Length > 1)
            text = text.Replace(HomeFolder, "~");
        return Stage.GetStateOrNull<PrivacyFilter>()?._namePattern?.Replace(text, Redacted) ?? text;
    }

    public static Dictionary<string, object?> Redact(Dictionary<string, object?> parameters) =>
        parameters.ToDictionary(static pair => pair.Key, static pair => RedactValue(pair.Value));

    public static object? RedactValue(object? value) => value is string text ? Redact(text) : value;

    /// <summary>Returns patterns for the name as it is, and as it is encoded in URLs.</summary>
    private static IEnumerable<string> Spellings(string name) =>
        new[] { name, Uri.EscapeDataString(name) }.Distinct().Select(Regex.Escape);

    /// <summary>Matches mail addresses, also incomplete ones, since searches are reported while the learner types. The
    /// search takes linear time.</summary>
    [GeneratedRegex(@"(?<![\w.+%'-])[\w.+%'-]+(?:@|%40)[\w.-]*")]
    private static partial Regex MailAddressPattern();
}
