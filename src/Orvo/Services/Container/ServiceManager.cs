using Orvo.Core.Extensions.Promise;
using Orvo.Remoting.Analytics;

namespace Modules.Init;

using Orvo.Core;

/// <summary>Provides services by their type, as a dependency container. Recipes, which create services, are registered
/// first. After <see cref="Initialize"/>, a service is created on its first request, and all requests get the same
/// promise.</summary>
public static partial class ServiceManager
{
    private static Container Current => Stage.GetState<Container>();

    /// <summary>The recipes and services of the running app.</summary>
    private sealed class Container : IDisposable
    {
        /// <summary>The requested services, also those that are still being created.</summary>
        public Dictionary<Type, Promise<object?>> InitState { get; } = [];

        /// <summary>The services that are ready.</summary>
        public Dictionary<Type, object?> InitInstance { get; } = [];

        public Dictionary<Type, ServiceStartupStats> ServiceLoadTime { get; } = [];
        public List<(Type Dependent, Type Dependency)> Dependencies { get; } = [];
        public Observable<int> RequestedCount { get; } = new();
        public Observable<int> CompletedCount { get; } = new();

        /// <summary>The recipes by the type of their service.</summary>
        public Dictionary<Type, Func<Promise<object?>>> InitFormulas { get; } = new()
        {
            [typeof(IAnalytics)] = static () => InitAnalytics().ProcessTask().Then(object? (analytics) => analytics),
        };

        /// <summary>Resolved by <see cref="Initialize"/>.</summary>
        public Promise RecipePromise { get; } = new();

        public string? ConnectivityStatus { get; set; }

        public void Dispose() => LogOutput.LineWrittenOnMainThread -= OnLogLine;
    }

    /// <summary>When a service was requested, and when it was ready.</summary>
    private sealed class ServiceStartupStats
    {
        public DateTime Request { get; } = DateTime.Now;
        // Recipes run as soon as a service is requested, so the events contain the same time twice.
        public DateTime Begin => Request;
        public DateTime Complete { get; set; }
    }

    /// <summary>The number of services that were requested so far.</summary>
    public static IObservable<int> RequestedServices => Current.RequestedCount;

    /// <summary>The number of services that were created or have failed.</summary>
    public static IObservable<int> CompletedServices => Current.CompletedCount;

    /// <summary>A description of the network's state, which is added to every analytics event about a
    /// service.</summary>
    public static string? ConnectivityStatus
    {
        get => Current.ConnectivityStatus;
        set => Current.ConnectivityStatus = value;
    }

    /// <summary>Registers the function that creates a service. Throws if the service has a recipe already.</summary>
    public static void AddRecipe<T>(Func<T> factory) => AddRecipe(typeof(T), Wrap(factory));

    public static void AddRecipe<T>(Func<Promise<T>> factory) => AddRecipe(typeof(T), Wrap(factory));

    public static void AddRecipe<T>(Func<Task<T>> factory) => AddRecipe(typeof(T), Wrap(factory));

    /// <summary>Registers the function that creates a service, instead of an earlier one.</summary>
    public static void OverrideRecipe<T>(Func<T> factory) => OverrideRecipe(typeof(T), Wrap(factory));

    public static void OverrideRecipe<T>(Func<Promise<T>> factory) => OverrideRecipe(typeof(T), Wrap(factory));

    public static void OverrideRecipe<T>(Func<Task<T>> factory) => OverrideRecipe(typeof(T), Wrap(factory));

    public static bool HasRecipeFor(Type type) => Current.InitFormulas.ContainsKey(type);

    public static bool DoesImplement<T>(Type type) => type.IsAssignableTo(typeof(T));

    /// <summary>Creates all services that were requested so far. After this no recipe can be changed.</summary>
    public static void Initialize()
    {
        try
        {
            InstallLogHook();
            Current.RecipePromise.Resolve();
        }
        catch (Exception error)
        {
            Current.RecipePromise.TryReject(error);
            throw;
        }
    }

    private static Func<Promise<object?>> Wrap<T>(Func<T> factory) => () => Promise<object?>.Resolved(factory());

    private static Func<Promise<object?>> Wrap<T>(Func<Promise<T>> factory) =>
        () => factory().Then(object? (value) => value);

    private static Func<Promise<object?>> Wrap<T>(Func<Task<T>> factory) =>
        () => factory().ProcessTask().Then(object? (value) => value);

    private static void AddRecipe(Type type, Func<Promise<object?>> recipe)
    {
        AssertNotInitialized();
        Current.InitFormulas.Add(type, recipe);
    }

    private static void OverrideRecipe(Type type, Func<Promise<object?>> recipe)
    {
        AssertNotInitialized();
        Current.InitFormulas[type] = recipe;
    }

    private static void AssertNotInitialized() =>
        Contract.Assert(Current.RecipePromise.IsPending, "Recipes cannot be changed after Initialize is called");
}
