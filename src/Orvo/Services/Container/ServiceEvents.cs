/*
 * Defines the analytics events that ServiceManager fills in and tracks while it creates a service.
 * A request event comes first, pending events may follow while the service waits, and an
 * initialization or a failure event is sent once its recipe has finished.
 */
using Orvo.Remoting.Analytics;

namespace Modules.Init;

// Times are in seconds. WaitingFor and WaitedBy are names of services, separated by commas.
[Description("App requested initialization of a background service")]
public sealed class ServiceRequestEvent : ITypedEvent
{
    public string? Service;
}

[Description("Initialization of a background service succeeded")]
public sealed class ServiceInitializationEvent : ITypedEvent
{
    public string? Service;
    public double TimeSinceRequest;
    public double TimeSinceBegin;
    public string? ConnectivityStatus;
}

[Description("Background service is taking a long time")]
public sealed class ServicePendingEvent : ITypedEvent
{
    public string? Service;
    public double Time;
    /// <summary>
    /// Empty if no recorded dependency is pending, as when the service's own recipe is slow.
    /// </summary>
    public string? WaitingFor;
    public string? WaitedBy;
    public string? ConnectivityStatus;
}

[Description("Initialization of a background service failed")]
public sealed class ServiceFailureEvent : ITypedEvent
{
    public string? Service;
    public string? Error;
    public double TimeSinceRequest;
    public double TimeSinceBegin;
    public string? ConnectivityStatus;
}
