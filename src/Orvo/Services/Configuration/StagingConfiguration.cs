using Orvo.UI.Visual;

namespace Modules.Init;

/// <summary>Lets developers use staging servers instead of the public ones.</summary>
public interface IStagingConfiguration
{
    string PerformPrefixReplacement(string url);

    bool IsStagingBuild { get; }
}

/// <summary>Replaces addresses that begin with the id.</summary>
public sealed record StagingUrlReplacement(string id, string replacementUrl, bool enable = true);

public readonly record struct StagingConfiguration(
    bool stagingEnabled = false, IReadOnlyList<StagingUrlReplacement>? stagingDomains = null) : IStagingConfiguration
{
    public bool IsStagingBuild => stagingEnabled;

    public string PerformPrefixReplacement(string url)
    {
        if (!stagingEnabled)
            return url;
        var replacement =
            stagingDomains?.FirstOrDefault(d => d.enable && url.StartsWith(d.id, StringComparison.Ordinal));
        if (replacement is null)
            return url;
        var newUrl = replacement.replacementUrl + url[replacement.id.Length..];
        DeveloperModeDisplay.Staging = true;
        Log.Message($"[Staging] Replacing {url} with {newUrl}");
        return newUrl;
    }
}
