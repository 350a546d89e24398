namespace Tirro.Shell;

/// <summary>Rewrites addresses that match a regular expression.</summary>
/// <param name="Id">The regular expression.</param>
/// <param name="UrlFormat">The new address, with "{0}" for the whole match and "{1}" for the first group.</param>
public sealed record RouterPattern(string Id, string UrlFormat)
{
    public EngineEventWithUrl Dispatch { get; } = new();
}
