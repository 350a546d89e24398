using Orvo.Remoting.Analytics;
using Orvo.Workflow;

namespace Modules.CloudWorkflows;

/// <summary>Hears every event, like all who evaluate them, and gives access to the variables that the server's flows
/// keep of the learner.</summary>
public interface IWorkflowClient : IAnalyticsService
{
    /// <summary>None if there is no such variable, or no flow has begun yet.</summary>
    Task<string?> GetUserVariable(string key);

    /// <summary>No value removes it. Until a flow has begun there is nothing to keep it in.</summary>
    Task SetUserVariable(string key, string? value);
}

/// <summary>Lets a developer find their own device among all others.</summary>
public interface ISmokeSignalClient
{
    Task SendSmokeSignal();
}

public interface IWorkflowConfiguration
{
    /// <summary>The node in the workflow database below which everything of this application lies.</summary>
    string DatabaseUrl { get; }

    /// <summary>Ends with a slash.</summary>
    string BackendUrl { get; }

    IWorkflowEffectDelegate EffectDelegate { get; }
}

/// <summary>Variables that the server's flows know as well.</summary>
public static class UserVariableKeys
{
    public const string DeploymentOverride = "_deployment_override";
    public const string AppVersion = "_app_ver";
    public const string TimeZoneOffset = "_tzoffset";
}
