namespace Modules.Init;

/// <summary>Combines several plug-ins.</summary>
public sealed class ServicePluginHost(params IReadOnlyList<ServicePluginObject> servicePlugins)
{
    public void Initialize()
    {
        foreach (var plugin in servicePlugins)
            plugin.Initialize();
    }
}
