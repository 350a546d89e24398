namespace Modules.Init;

/// Several plug-ins under one roof.
public sealed class ServicePluginHost(params IReadOnlyList<ServicePluginObject> servicePlugins)
{
    public void Initialize()
    {
        foreach (var plugin in servicePlugins)
            plugin.Initialize();
    }
}
