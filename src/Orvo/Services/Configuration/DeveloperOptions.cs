/*
 * Registers the developer and staging options with the ServiceManager once Initialize is called.
 */
namespace Modules.Init;

/// <summary>Options for developers and for staging servers.</summary>
public sealed class DeveloperOptions(DeveloperConfiguration developer = default, StagingConfiguration staging = default)
    : ServicePluginObject
{
    public override void Initialize()
    {
        ServiceManager.AddRecipe(() => developer);
        // Registered under the interface, so dependents needn't know the struct.
        ServiceManager.AddRecipe<IStagingConfiguration>(new Func<IStagingConfiguration>(() => staging));
    }
}
