using Orvo.Remoting.Analytics;
using Orvo.Workflow;

namespace Modules.CloudWorkflows;

/// Hears every event, like all who evaluate them, and gives access to the variables that the server's flows keep of the
/// learner.
public interface IWorkflowClient : IAnalyticsService
{
    /// None if there is no such variable, or no flow has begun yet.
    Task<string?> GetUserVariable(string key);

    /// No value removes it. Until a flow has begun there is nothing to keep it in.
    Task SetUserVariable(string key, string? value);
}

/// Lets a developer find their own device among all others.
public interface ISmokeSignalClient
{
    Task SendSmokeSignal();
}

public interface IWorkflowConfiguration
{
    /// The node in the workflow database below which everything of this application lies.
    string DatabaseUrl { get; }

    /// Ends with a slash.
    string BackendUrl { get; }

    IWorkflowEffectDelegate EffectDelegate { get; }
}

/// Variables that the server's flows know as well.
public static class UserVariableKeys
{
    public const string DeploymentOverride = "_deployment_override";
    public const string AppVersion = "_app_ver";
    public const string TimeZoneOffset = "_tzoffset";
}
