using System.Globalization;

namespace Orvo.Workflow;

/// <summary>The published conditions under which a workflow runs.</summary>
public sealed record WorkflowDeployment
{
    public DateTimeOffset? LaunchDate { get; init; }
    public DateTimeOffset? ExpiryDate { get; init; }

    /// <summary>Whether it runs for all learners, unless the remote configuration says otherwise.</summary>
    public bool Public { get; init; }

    /// <summary>Whether it was published for developers. This has no effect.</summary>
    public bool Developers { get; init; }

    /// <summary>The learners for whom it always runs.</summary>
    public IReadOnlyList<string> Testers { get; init; } = [];

    /// <summary>The allowed platforms, or null for all.</summary>
    public IReadOnlyList<string>? Platform { get; init; }

    /// <summary>The allowed applications, by the last part of their ids, or null for all.</summary>
    public IReadOnlyList<string>? App { get; init; }
    public string? MinimumVersion { get; init; }
    public string? MaximumVersion { get; init; }

    /// <exception cref="FormatException">A date can't be read.</exception>
    public static WorkflowDeployment? FromJson(JsonNode json) => !json.Exists ? null : new()
    {
        LaunchDate = Date(json["launch_date"]),
        ExpiryDate = Date(json["expiry_date"]),
        Public = json["public"].AsBool,
        Developers = json["developers"].AsBool,
        Testers = List(json["testers"]) ?? [],
        Platform = List(json["platform"]),
        App = List(json["app"]),
        MinimumVersion = Text(json["minimum_version"]),
        MaximumVersion = Text(json["maximum_version"]),
    };

    private static string? Text(JsonNode json) => json.AsText is { Length: > 0 } text ? text : null;

    private static List<string>? List(JsonNode json) =>
        json.Exists ? [.. json.Items.Select(static item => item.AsText)] : null;

    private static DateTimeOffset? Date(JsonNode json) => Text(json) is { } text
        ? DateTimeOffset.Parse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal)
        : null;
}

/// <summary>The settings of a workflow in the remote configuration.</summary>
/// <param name="Deploy">Enables or disables the workflow. Null leaves that to its deployment.</param>
/// <param name="Variant">The id of the workflow whose deployment is used instead.</param>
public sealed record WorkflowRemoteConfig(bool? Deploy = null, string? Variant = null);

/// <summary>What has to be loaded before the workflow starts.</summary>
public sealed record WorkflowDependencies(bool RemoteConfig = false);

/// <summary>Everything that decides whether a workflow runs.</summary>
public sealed record WorkflowMetadata
{
    public WorkflowDeployment? Deploy { get; init; }

    public WorkflowDependencies WaitFor { get; init; } = new();

    /// <summary>Whether runs of the workflow (fibers) continue after it was disabled.</summary>
    public bool KeepFibersAfterWorkflowDisabled { get; init; }
    public WorkflowRemoteConfig RemoteConfig { get; init; } = new();
}
