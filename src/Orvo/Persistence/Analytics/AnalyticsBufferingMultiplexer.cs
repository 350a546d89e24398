using Modules.Init;
using Orvo.Core.Utility;

namespace Orvo.Remoting.Analytics;

/// <summary>Passes each analytics call to all services. Until all of them are ready it records the calls and replays
/// them to each new service, so that all services get the same calls in the same order, with their original
/// times.</summary>
public sealed class AnalyticsBufferingMultiplexer : IAnalytics
{
    /// <summary>The services in the order of their registration, whichever is ready first.</summary>
    private IAnalyticsService?[] _services = [];
    private List<Action<IAnalyticsService>>? _recordedCalls = [];
    private int _pendingCount;

    /// <summary>Adds the services, each as soon as its promise has resolved. A null service is left out.</summary>
    public Promise<IAnalytics> Begin(IAuthenticatedUser user, IEnumerable<Promise<IAnalyticsService?>> servicePromises)
    {
        user.Subscribe(PrivacyFilter.SetLearner);
        List<Promise<IAnalyticsService?>> promises = [.. servicePromises];
        _pendingCount = promises.Count;
        _services = new IAnalyticsService?[_pendingCount];
        foreach (var (index, promise) in promises.Index())
            promise.WhenSettled(() => OnServiceSettled(user, index, promise));
        return Promise<IAnalytics>.Resolved(this);
    }

    public void Track(string name, Dictionary<string, object?> parameters) =>
        CallServices((service, time) => service.Track(name, parameters, time));

    public void View(string name) => CallServices((service, time) => service.View(name, time));

    public void Subview(string name) => CallServices((service, time) => service.Subview(name, time));

    public void SetSuperParameter(string name, object? value) =>
        CallServices((service, time) => service.SetSuperParameter(name, value, time));

    public void SetProperty(string name, object? value) =>
        CallServices((service, time) => service.SetProperty(name, value, time));

    private void OnServiceSettled(IAuthenticatedUser user, int index, Promise<IAnalyticsService?> promise)
    {
        if (promise.Error is not null)
        {
            Log.Error(promise.Error);
        }
        else if (promise.Value is { } service)
        {
            RunAndLogErrors(() => user.Subscribe(service.OnUserIdentityChanged));
            // The buffer grows during the replay if the service itself reports something.
            for (var i = 0; i < _recordedCalls?.Count; i++)
            {
                var call = _recordedCalls[i];
                RunAndLogErrors(() => call(service));
            }

            _services[index] = service;
        }

        // Services that have failed count as well, or the buffer would be kept forever.
        if (--_pendingCount == 0)
            _recordedCalls = null;
    }

    private void CallServices(Action<IAnalyticsService, DateTime> call)
    {
        var time = Util.UniqueTimestamp;
        _recordedCalls?.Add(service => call(service, time));
        foreach (var service in _services.OfType<IAnalyticsService>().ToArray())
            RunAndLogErrors(() => call(service, time));
    }

    /// <summary>Runs a call, and logs its exception, so that the other services still get the call.</summary>
    private static void RunAndLogErrors(Action call)
    {
        try
        {
            call();
        }
        catch (Exception error)
        {
            Log.Error(error);
        }
    }
}
