namespace Modules.Init;

/// <summary>Registers the services of one part of the system.</summary>
public interface IServicePlugin
{
    void Initialize();
}

public abstract class ServicePluginObject : IServicePlugin
{
    public abstract void Initialize();
}
