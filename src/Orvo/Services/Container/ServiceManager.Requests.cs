using Orvo.Core.Extensions.Promise;

namespace Modules.Init;

public static partial class ServiceManager
{
    /// <summary>Returns a service for code that isn't a service itself. The service is created on its first
    /// request.</summary>
    public static Promise<T> Get<T>() => DependOn<T>(typeof(App));

    public static Task<T> GetAsync<T>() => Get<T>().GetTask();

    /// <summary>Like <see cref="Get"/>, and records which type depends on the service.</summary>
    public static Promise<T> DependOn<T>(Type whatDependsOnIt) =>
        DependOnInternal(whatDependsOnIt, typeof(T)).Then(service => (T)service!);

    public static Task<T> DependOnAsync<T>(Type dependencyOf) => DependOn<T>(dependencyOf).GetTask();

    /// <summary>Returns an object with which a type requests several services.</summary>
    public static Resolver ResolveFor<T>() => new(typeof(T));

    public static Resolver ResolveFor(Type type) => new(type);

    /// <summary>Returns the service if it is ready, otherwise the default of its type. Never creates it.</summary>
    public static T? GetInstance<T>() =>
        Current.InitInstance.TryGetValue(typeof(T), out var instance) ? (T?)instance : default;

    /// <summary>Requests services on behalf of a type, one after another. The type is recorded, so that the log can say
    /// which service waits for which.</summary>
    /// <param name="dependee">The type that depends on the requested services.</param>
    public readonly struct Resolver(Type dependee)
    {
        public Promise<T> Service<T>() => DependOn<T>(dependee);

        public Task<T> Async<T>() => DependOnAsync<T>(dependee);

        public async Task<(T1, T2)> Async<T1, T2>() => (await Service<T1>(), await Service<T2>());

        public async Task<(T1, T2, T3)> Async<T1, T2, T3>() =>
            (await Service<T1>(), await Service<T2>(), await Service<T3>());

        public async Task<(T1, T2, T3, T4)> Async<T1, T2, T3, T4>() =>
            (await Service<T1>(), await Service<T2>(), await Service<T3>(), await Service<T4>());
    }
}

/// <summary>Stands for the requesting type if the request doesn't come from a service.</summary>
public sealed class App;
