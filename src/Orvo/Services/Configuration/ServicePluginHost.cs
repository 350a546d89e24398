namespace Modules.Init;

/// <summary>Several plug-ins under one roof.</summary>
public sealed class ServicePluginHost(params IReadOnlyList<ServicePluginObject> servicePlugins)
{
    public void Initialize()
    {
        foreach (var plugin in servicePlugins)
            plugin.Initialize();
    }
}
