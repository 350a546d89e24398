namespace Modules.Init;

/// Registers the services of one part of the system.
public interface IServicePlugin
{
    void Initialize();
}

public abstract class ServicePluginObject : IServicePlugin
{
    public abstract void Initialize();
}
