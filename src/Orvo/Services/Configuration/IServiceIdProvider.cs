namespace Modules.Init;

/// Under which name an outside service knows this installation.
public interface IServiceIdProvider
{
    string ServiceId { get; }
}

public interface IFirebaseServiceIdProvider : IServiceIdProvider;

public interface IAttributionServiceIdProvider : IServiceIdProvider;

public abstract class ServiceIdProvider : IServiceIdProvider
{
    public string ServiceId { get; set; } = "";
}
