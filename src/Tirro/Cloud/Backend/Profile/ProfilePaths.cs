using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Ostra.Cloud.Firebase;

/// <summary>How a key is converted to a path: as older versions of the application did (v1), or as now (v2).</summary>
public enum PathEncodingScheme
{
    v1,
    v2,
}

/// <summary>Converts the model's keys to paths in the learner's profile. Names in the cloud can't contain every
/// character.</summary>
internal static partial class ProfilePaths
{
    private const string ApplicationPrefix = "tirro.";
    private const char DigitPrefix = '§';

    /// <summary>Encodes one segment of a key. A prefix keeps it from being empty or a number, since the cloud returns
    /// maps from numbers as lists.</summary>
    public static string EscapeKey(string segment)
    {
        var escaped = PercentEncode(segment);
        return segment.Length == 0 || char.IsDigit(segment[0]) || segment[0] == DigitPrefix ? DigitPrefix + escaped
            : escaped;
    }

    /// <summary>Encodes all characters except ASCII letters, digits, "_" and "/": as "%" with two hexadecimal digits,
    /// "%%" with four, or "%%%" with eight.</summary>
    public static string PercentEncode(string text)
    {
        StringBuilder encoded = new(text.Length);
        for (var i = 0; i < text.Length; i++)
        {
            if (char.IsAsciiLetterOrDigit(text[i]) || text[i] is '_' or '/')
            {
                encoded.Append(text[i]);
                continue;
            }

            // Throws for an unpaired surrogate.
            var code = char.ConvertToUtf32(text, i);
            encoded.Append(code < 0x100 ? $"%{code:x2}" : code < 0x10000 ? $"%%{code:x4}" : $"%%%{code:x8}");
            if (code >= 0x10000)
                i++;
        }

        return encoded.ToString();
    }

    public static string UnescapeKey(string name)
    {
        var text = name.Length > 0 && name[0] == DigitPrefix ? name[1..] : name;
        return !text.Contains('%') ? text : EscapePattern().Replace(
            text,
            static match => char.ConvertFromUtf32(int.Parse(match.ValueSpan.TrimStart('%'), NumberStyles.HexNumber)));
    }

    /// <summary>Converts a key to a path. In the current scheme "tirro.a.b/c.d" becomes "a/b/c%2ed".</summary>
    public static string KeyToRtdbPath(string key, PathEncodingScheme scheme = PathEncodingScheme.v2)
    {
        if (scheme == PathEncodingScheme.v2)
        {
            if (key.StartsWith(ApplicationPrefix, StringComparison.Ordinal))
                key = key[ApplicationPrefix.Length..];
            var end = key.IndexOf('/') is var slash and >= 0 ? slash : key.Length;
            key = key[..end].Replace('.', '/') + key[end..];
        }

        return string.Join('/', key.Split('/').Select(EscapeKey));
    }

    [GeneratedRegex("%%%[0-9a-fA-F]{8}|%%[0-9a-fA-F]{4}|%[0-9a-fA-F]{2}")]
    private static partial Regex EscapePattern();
}
