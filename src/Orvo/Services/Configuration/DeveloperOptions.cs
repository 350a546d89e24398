namespace Modules.Init;

/// <summary>Switches for developers and for servers that are not the public ones.</summary>
public sealed class DeveloperOptions(DeveloperConfiguration developer = default, StagingConfiguration staging = default)
    : ServicePluginObject
{
    public override void Initialize()
    {
        ServiceManager.AddRecipe(() => developer);
        ServiceManager.AddRecipe<IStagingConfiguration>(new Func<IStagingConfiguration>(() => staging));
    }
}
