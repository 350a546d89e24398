using Orvo.Workflow;

namespace Modules.Init;

/// <summary>Marks the sections of the configuration, each of which is registered as a service.</summary>
public interface IModuleConfiguration;

/// <summary>The app's identifiers in app stores, and the paths of its data in the cloud.</summary>
public interface IAppIdentityConfiguration
{
    string AppleId { get; }
    string AndroidBundleId { get; }
    string AppStoragePath { get; }
    string SharedStoragePath { get; }
    string WorkflowStoragePath { get; }

    /// <summary>Carries out what published workflows do in the app.</summary>
    /// <exception cref="InvalidOperationException">The app has no delegate.</exception>
    IWorkflowEffectDelegate WorkflowDelegate { get; }
}

/// <inheritdoc cref="IAppIdentityConfiguration"/>
public readonly record struct AppIdentityConfiguration(
    string AppleId, string AndroidBundleId, string AppStoragePath, string SharedStoragePath, string WorkflowStoragePath,
    IWorkflowEffectDelegate? WorkflowDelegate = null) : IModuleConfiguration, IAppIdentityConfiguration
{
    IWorkflowEffectDelegate IAppIdentityConfiguration.WorkflowDelegate =>
        WorkflowDelegate ?? throw new InvalidOperationException("WorkflowDelegate is missing.");
}

public interface IGoogleSignInConfiguration
{
    string WebClientId { get; }
}

public readonly record struct GoogleSignInConfiguration(string WebClientId)
    : IModuleConfiguration, IGoogleSignInConfiguration;

public interface ISupportConfiguration
{
    string Email { get; }
}

public readonly record struct SupportConfiguration(string Email) : IModuleConfiguration, ISupportConfiguration;

/// <summary>The prefixes of links that lead into the app: of full links, of shortened ones, and of links that also
/// install the app.</summary>
public readonly record struct DeeplinkConfiguration(
    IReadOnlyList<string> removePrefixes, IReadOnlyList<string> shortenerPrefixes,
    string FirebaseInstallPrefix) : IModuleConfiguration
{
    /// <summary>Returns the longest matching prefix.</summary>
    public string? GetPrefix(string url) => removePrefixes.OrderByDescending(static p => p.Length)
        .FirstOrDefault(p => url.StartsWith(p, StringComparison.Ordinal));

    public bool HasPrefix(string url) => GetPrefix(url) is not null;

    public bool IsUrlShortened(string url) => shortenerPrefixes.Any(p => url.StartsWith(p, StringComparison.Ordinal));

    /// <summary>Returns the part of the URL behind the prefix, or the whole URL if it has none.</summary>
    public string? RemovePrefix(string? url) =>
        string.IsNullOrEmpty(url) ? url : url[(GetPrefix(url)?.Length ?? 0)..].TrimStart('/');
}
