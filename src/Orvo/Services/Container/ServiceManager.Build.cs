/*
 * Takes a service from its first request to its result. DependOnInternal records who depends on it
 * and returns the stored promise, or stores a new one and calls Build. Build waits for
 * RecipePromise, runs the recipe and lets OnReady or OnFailed report the outcome before the stored
 * promise settles. Meanwhile ServiceLoadTimeOutAsync logs what a slow service waits for, using the
 * recorded dependencies.
 */
using Orvo.Remoting.Analytics;

namespace Modules.Init;

public static partial class ServiceManager
{
    private const int FirstWarningSeconds = 5;

    private static Promise<object?> DependOnInternal(Type whatDependsOnIt, Type serviceType)
    {
        // Recorded even if the service exists already, so that the warnings can name everyone who
        // waits for it. A repeated request adds no second entry.
        if (!Current.Dependencies.Contains((whatDependsOnIt, serviceType)))
            Current.Dependencies.Add((whatDependsOnIt, serviceType));
        if (Current.InitState.TryGetValue(serviceType, out var existing))
            return existing;

        ServiceStartupStats stats = new();
        Current.RequestedCount.Value++;
        Promise<object?> service = new();
        // Stored first, because the reports request the analytics service.
        Current.InitState[serviceType] = service;
        ServiceLoadTimeOutAsync(serviceType, service).LogErrors();
        Log.Message($"[ServiceManager] starting {serviceType.FullName} ...");
        Analytics.Track(new ServiceRequestEvent { Service = ReadableName(serviceType) });
        Build(serviceType, stats, service);
        return service;
    }

    private static void Build(Type type, ServiceStartupStats stats, Promise<object?> service)
    {
        // The recipe is looked up only after RecipePromise has resolved. A service requested
        // before Initialize therefore waits, and gets a recipe that was added or overridden after
        // the request.
        var build = Current.RecipePromise.Then(() => Current.InitFormulas.TryGetValue(type, out var recipe)
            ? recipe()
            : throw new InvalidOperationException($"ServiceManager does not have init recipe for {type.FullName}"));
        build.WhenSettled(() =>
        {
            if (build.Error is { } error)
                OnFailed(type, stats, error);
            else
                OnReady(type, stats, build.Value);
            // Comes after OnReady, so that code waiting for the promise already finds the service
            // with GetInstance. The count also rises for failures.
            build.Forward(service);
            Current.CompletedCount.Value++;
        });
    }

    private static void OnReady(Type type, ServiceStartupStats stats, object? value)
    {
        Current.InitInstance[type] = value;
        stats.Complete = DateTime.Now;
        Current.ServiceLoadTime[type] = stats;
        Analytics.Track(new ServiceInitializationEvent
        {
            Service = ReadableName(type), TimeSinceBegin = (stats.Complete - stats.Begin).TotalSeconds,
            TimeSinceRequest = (stats.Complete - stats.Request).TotalSeconds, ConnectivityStatus = ConnectivityStatus,
        });
        Log.Message(
            $"[ServiceManager] {type.FullName} ready ({(long)(stats.Complete - stats.Begin).TotalMilliseconds}ms)");
    }

    /// <summary>
    /// The failed promise stays in InitState, so later requests get the same error and the recipe
    /// doesn't run again. InitInstance gets no entry, so GetInstance returns the default.
    /// </summary>
    private static void OnFailed(Type type, ServiceStartupStats stats, Exception error)
    {
        Log.Error($"[ServiceManager] {type.FullName} error: {error}");
        var now = DateTime.Now;
        Analytics.Track(new ServiceFailureEvent
        {
            Service = ReadableName(type), Error = error.Message, TimeSinceBegin = (now - stats.Begin).TotalSeconds,
            TimeSinceRequest = (now - stats.Request).TotalSeconds, ConnectivityStatus = ConnectivityStatus,
        });
    }

    /// <summary>Logs a service that isn't ready after 5 seconds, then after twice as long each time.</summary>
    private static async Task ServiceLoadTimeOutAsync(Type type, Promise<object?> service)
    {
        // The same clock measures the pauses and the elapsed time, so the two agree even if the
        // stage's clock differs from the system's.
        var time = Stage.Current?.Clock.Provider ?? TimeProvider.System;
        var start = time.GetTimestamp();
        for (Backoff backoff = new(FirstWarningSeconds); ;)
        {
            await Task.Delay(backoff.NextPause(), time);
            // The second condition ends the loop when Current has become another container, which
            // doesn't hold this promise.
            if (!service.IsPending || Current.InitState.GetValueOrDefault(type) != service)
                return;
            var elapsed = time.GetElapsedTime(start).TotalSeconds;
            var waitingFor = ListPending(
                Current.Dependencies.Where(d => d.Dependent == type).Select(d => d.Dependency));
            var waitedBy = ListPending(Current.Dependencies.Where(d => d.Dependency == type).Select(d => d.Dependent));
            Log.Warning(
                $"[ServiceManager] Pending {ReadableName(type)} after {Math.Round(elapsed)}s, " +
                $"waitingFor: {waitingFor}, waitedBy: {waitedBy}");
            Analytics.Track(new ServicePendingEvent
            {
                Service = ReadableName(type), Time = elapsed, WaitingFor = waitingFor, WaitedBy = waitedBy,
                ConnectivityStatus = ConnectivityStatus,
            });
        }
    }

    /// <summary>
    /// Types that were never requested as services are left out. If App and a pending service B
    /// wait for A, the waitedBy of A is just "B".
    /// </summary>
    private static string ListPending(IEnumerable<Type> types) => string.Join(',', types
        .Where(type => Current.InitState.TryGetValue(type, out var service) && service.IsPending).Select(ReadableName));

    /// <summary>
    /// Reflection names a generic type with its number of parameters, such as "Dictionary`2". The
    /// part before the backtick is kept and the arguments are added, which gives
    /// "Dictionary&lt;String, Int32&gt;".
    /// </summary>
    private static string ReadableName(Type type) => type.IsGenericType
        ? $"{type.Name.Split('`')[0]}<{string.Join(", ", type.GetGenericArguments().Select(ReadableName))}>"
        : type.Name;
}
