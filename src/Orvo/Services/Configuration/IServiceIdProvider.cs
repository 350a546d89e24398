namespace Modules.Init;

/// <summary>The id by which an external service knows this installation.</summary>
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
