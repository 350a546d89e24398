using Orvo.Remoting.Analytics;
using Orvo.Workflow;

namespace Modules.CloudWorkflows;

/// <summary>Receives all events, and reads and writes the variables that the server's flows store for the
/// learner.</summary>
public interface IWorkflowClient : IAnalyticsService
{
    /// <summary>The variable's value. Null if there is none, or no flow has started yet.</summary>
    Task<string?> GetUserVariable(string key);

    /// <summary>Sets a variable, or removes it if the value is null. Does nothing until a flow has started.</summary>
    Task SetUserVariable(string key, string? value);
}

/// <summary>Reports this device to the server, so that a developer finds it among all others.</summary>
public interface ISmokeSignalClient
{
    Task SendSmokeSignal();
}

/// <summary>The settings of the client for the server's flows.</summary>
public interface IWorkflowConfiguration
{
    /// <summary>The node of the workflow database that holds everything of this application.</summary>
    string DatabaseUrl { get; }

    /// <summary>The URL of the web service that runs the flows, with a slash at the end.</summary>
    string BackendUrl { get; }

    IWorkflowEffectDelegate EffectDelegate { get; }
}

/// <summary>The names of variables that the server's flows also use.</summary>
public static class UserVariableKeys
{
    public const string DeploymentOverride = "_deployment_override";
    public const string AppVersion = "_app_ver";
    public const string TimeZoneOffset = "_tzoffset";
}
