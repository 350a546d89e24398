namespace Tirro.Shell;

/// <summary>Rewrites what a regular expression matches.</summary>
/// <param name="UrlFormat">"{0}" is the whole match, "{1}" the first group.</param>
public sealed record RouterPattern(string Id, string UrlFormat)
{
    public EngineEventWithUrl Dispatch { get; } = new();
}
