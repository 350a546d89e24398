namespace Modules.Init;

/// <summary>Initializes several plug-ins in their order.</summary>
public sealed class ServicePluginHost(params IReadOnlyList<ServicePluginObject> servicePlugins)
{
    public void Initialize()
    {
        foreach (var plugin in servicePlugins)
            plugin.Initialize();
    }
}
