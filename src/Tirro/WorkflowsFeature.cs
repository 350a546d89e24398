using Backend;
using Modules.Init;
using Tirro.Shell;

namespace Modules.CloudWorkflows;

/// <summary>Registers the client for workflows: messages, offers and experiments that are published without a new
/// version.</summary>
internal static class WorkflowsFeature
{
    public static Feature Create(Configuration configuration) => new()
    {
        RegisterServices = new WorkflowClientService
        {
            DatabaseUrl = $"https://{CloudHosts.Workflows}/tirro", BackendUrl = $"https://{CloudHosts.Flows}/",
            WorkflowDelegate = configuration.WorkflowEffects,
        }.Initialize,
    };
}
