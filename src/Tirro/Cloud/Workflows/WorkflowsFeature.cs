using Tirro.Shell;

namespace Modules.CloudWorkflows;

/// Messages, offers and experiments that are published without a new version.
internal static class WorkflowsFeature
{
    public static Feature Entry { get; } = new() { AddServices = UserAttributesNode.CreateRecipe };
}
