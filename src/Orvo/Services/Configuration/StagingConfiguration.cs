using Orvo.UI.Visual;

namespace Modules.Init;

/// <summary>Lets developers use staging servers, on which changes are tried out, instead of the public ones.</summary>
public interface IStagingConfiguration
{
    /// <summary>Returns the URL on the staging server, or the same URL if there is none.</summary>
    string PerformPrefixReplacement(string url);

    bool IsStagingBuild { get; }
}

/// <summary>Replaces the beginning of certain URLs.</summary>
/// <param name="id">The beginning that is replaced.</param>
/// <param name="replacementUrl">The new beginning.</param>
/// <param name="enable">Whether the replacement is used.</param>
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
