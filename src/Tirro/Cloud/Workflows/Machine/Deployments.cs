using System.Globalization;
using Orvo.Remoting;

namespace Orvo.Workflow;

/// <summary>Decides which workflows run for this learner on this device.</summary>
public sealed class Deployments(IRemoteConfig remoteConfig, string remoteConfigPrefix, Func<string> userId)
{
    private readonly Dictionary<string, WorkflowMetadata> _workflowMetadata = [];

    /// <summary>Raised when workflows may have been enabled or disabled, but not when one reaches its launch or expiry
    /// date.</summary>
    public event Action? Changed;

    public static string PlatformId => Stage.Running.Host.Device.Platform;

    public WorkflowMetadata? this[string workflowId] => _workflowMetadata.GetValueOrDefault(workflowId);

    /// <summary>Replaces the deployments, and keeps the values from the remote configuration.</summary>
    public void SetWorkflowMetadata(IEnumerable<KeyValuePair<string, WorkflowMetadata>> metadata)
    {
        foreach (var (workflow, update) in metadata)
            SetWorkflowMetadata(workflow, current => current with { Deploy = update.Deploy });
        Changed?.Invoke();
    }

    /// <summary>Whether the workflow may run now. False for an unknown id.</summary>
    public bool IsWorkflowEnabled(string workflowId) => this[workflowId] is { } current && IsWorkflowEnabled(current);

    public bool IsWorkflowEnabled(WorkflowMetadata metadata)
    {
        var deploy = metadata.Deploy;
        var now = Stage.Running.Clock.UtcNow;
        return deploy?.Testers.Contains(userId()) == true
            || (!(deploy?.LaunchDate > now || deploy?.ExpiryDate < now)
            && CheckWorkflowPlatformAndVersion(deploy)
            && (metadata.RemoteConfig.Deploy ?? deploy?.Public ?? false));
    }

    /// <summary>The id of the workflow whose deployment decides whether this one runs.</summary>
    public string GetDeploymentId(string workflowId) =>
        this[workflowId]?.RemoteConfig.Variant is { Length: > 0 } variant ? variant : workflowId;

    /// <summary>Whether all runs of the workflow (fibers) end, because it was disabled.</summary>
    public bool EndsFibers(string workflowId) =>
        this[workflowId]?.KeepFibersAfterWorkflowDisabled == false && !IsWorkflowEnabled(GetDeploymentId(workflowId));

    /// <summary>Whether a workflow is meant for this application, in this version, on this platform. True if nothing is
    /// specified.</summary>
    public static bool CheckWorkflowPlatformAndVersion(WorkflowDeployment? deploy)
    {
        var program = Stage.Running.Host.Program;
        return deploy?.Platform?.Contains(PlatformId, StringComparer.OrdinalIgnoreCase) != false
            && deploy?.App?.Contains(program.Id.Split('.')[^1]) != false
            && (deploy?.MinimumVersion is not { } minimum || CompareSemVer(program.Version, minimum) >= 0)
            && (deploy?.MaximumVersion is not { } maximum || CompareSemVer(program.Version, maximum) <= 0);
    }

    /// <summary>Compares two versions. Returns -1, 0 or 1. A part that isn't a number is older than any number, and
    /// "1.2.0" is newer than "1.2".</summary>
    public static int CompareSemVer(string lhs, string rhs)
    {
        var left = lhs.Split('.');
        var right = rhs.Split('.');
        foreach (var (a, b) in left.Zip(right))
        {
            if (!int.TryParse(a, NumberStyles.Integer, CultureInfo.InvariantCulture, out var x))
                return -1;
            else if (!int.TryParse(b, NumberStyles.Integer, CultureInfo.InvariantCulture, out var y))
                return 1;
            else if (x != y)
                return x < y ? -1 : 1;
        }

        return Math.Sign(left.Length - right.Length);
    }

    /// <summary>Reads the remote configuration. A value that was removed there stays until the next start.</summary>
    public void UpdateWorkflowMetadata()
    {
        foreach (var key in remoteConfig.GetKeysByPrefix(remoteConfigPrefix + "publish_"))
        {
            try
            {
                if (remoteConfig.GetString(key) is { Length: > 0 } json)
                {
                    foreach (var (workflow, value) in JsonNode.Parse(json).Members)
                    {
                        SetWorkflowMetadata(workflow, current => current with
                        {
                            RemoteConfig = current.RemoteConfig with
                            {
                                Deploy = value.Kind == JsonKind.Boolean && value.AsBool,
                            },
                        });
                    }
                }
            }
            catch (FormatException error)
            {
                Log.Error($"Ignoring {key} due to {error}");
            }
        }

        var variant = remoteConfigPrefix + "variant_";
        foreach (var key in remoteConfig.GetKeysByPrefix(variant))
        {
            SetWorkflowMetadata(key[variant.Length..], current => current with
            {
                RemoteConfig = current.RemoteConfig with { Variant = remoteConfig.GetString(key) },
            });
        }

        Changed?.Invoke();
    }

    private void SetWorkflowMetadata(string workflowId, Func<WorkflowMetadata, WorkflowMetadata> setter)
    {
        try
        {
            _workflowMetadata[workflowId] = setter(_workflowMetadata.GetValueOrDefault(workflowId) ?? new());
        }
        catch (Exception error)
        {
            Log.Error($"Invalid metadata for {workflowId}; {error}");
        }
    }
}
