namespace Modules.Init;

/// <summary>Under which name an outside service knows this installation.</summary>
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
