namespace Spare;

/// <summary>Rewrites URLs that match a regular expression.</summary>
/// <param name="UrlPattern">The regular expression.</param>
/// <param name="UrlFormat">The new URL, with "{0}" for the whole match and "{1}" for the first group.</param>
public sealed record RouterPattern(string UrlPattern, string UrlFormat)
{
    /// <summary>Raised with the new URL.</summary>
    public EngineEventWithUrl Dispatch { get; } = new();
}
