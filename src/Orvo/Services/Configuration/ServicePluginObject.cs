namespace Modules.Init;

/// <summary>Registers services when the program starts.</summary>
public interface IServicePlugin
{
    void Initialize();
}

public abstract class ServicePluginObject : IServicePlugin
{
    public abstract void Initialize();
}
