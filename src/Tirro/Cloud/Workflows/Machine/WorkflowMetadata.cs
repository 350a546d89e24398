using System.Globalization;

namespace Orvo.Workflow;

/// <summary>For whom, when and where a workflow runs, as it was published.</summary>
public sealed record WorkflowDeployment
{
    public DateTimeOffset? LaunchDate { get; init; }
    public DateTimeOffset? ExpiryDate { get; init; }

    /// <summary>For everybody, unless the remote configuration says otherwise.</summary>
    public bool Public { get; init; }
    public bool Developers { get; init; }

    /// <summary>These have it in any case.</summary>
    public IReadOnlyList<string> Testers { get; init; } = [];

    /// <summary>No list admits all.</summary>
    public IReadOnlyList<string>? Platform { get; init; }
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

/// <summary>What the remote configuration says of a workflow.</summary>
/// <param name="Deploy">Switches it on or off; none leaves that to its deployment.</param>
/// <param name="Variant">The workflow whose deployment decides instead.</param>
public sealed record WorkflowRemoteConfig(bool? Deploy = null, string? Variant = null);

/// <summary>What a start of the workflow waits for.</summary>
public sealed record WorkflowDependencies(bool RemoteConfig = false);

public sealed record WorkflowMetadata
{
    public WorkflowDeployment? Deploy { get; init; }
    public WorkflowDependencies WaitFor { get; init; } = new();

    /// <summary>What runs goes on when the workflow is switched off.</summary>
    public bool KeepFibersAfterWorkflowDisabled { get; init; }
    public WorkflowRemoteConfig RemoteConfig { get; init; } = new();
}
