using Orvo.Core.Extensions.Promise;
using Orvo.Remoting.Analytics;

namespace Modules.Init;

using Orvo.Core;

/// <summary>Gives every part of the application its collaborators by type. Recipes are registered first; once the gate
/// is open, a service is built on its first request, and all requests are answered with the same promise.</summary>
public static partial class ServiceManager
{
    private static Container Own => Stage.GetState<Container>();

    private sealed class Container : IDisposable
    {
        public Dictionary<Type, Promise<object?>> InitState { get; } = [];
        public Dictionary<Type, object?> InitInstance { get; } = [];
        public Dictionary<Type, ServiceStartupStats> ServiceLoadTime { get; } = [];
        public List<(Type Dependent, Type Dependency)> Dependencies { get; } = [];
        public Observable<int> Requested { get; } = new();
        public Observable<int> Completed { get; } = new();

        public Dictionary<Type, Func<Promise<object?>>> InitFormulas { get; } = new()
        {
            [typeof(IAnalytics)] = static () => InitAnalytics().ProcessTask().Then(object? (analytics) => analytics),
        };

        /// <summary>Pending until <see cref="Initialize"/>.</summary>
        public Promise RecipePromise { get; } = new();

        public string? ConnectivityStatus { get; set; }

        public void Dispose() => LogOutput.Listeners -= OnLogLine;
    }

    private sealed class ServiceStartupStats
    {
        public DateTime Request { get; } = DateTime.Now;
        public DateTime Begin => Request;
        public DateTime Complete { get; set; }
    }

    /// <summary>How many different services were requested so far.</summary>
    public static IObservable<int> RequestedServices => Own.Requested;

    /// <summary>How many builds have ended, well or not.</summary>
    public static IObservable<int> CompletedServices => Own.Completed;

    /// <summary>Goes along with every report on a service.</summary>
    public static string? ConnectivityStatus
    {
        get => Own.ConnectivityStatus;
        set => Own.ConnectivityStatus = value;
    }

    public static void AddRecipe<T>(Func<T> factory) => AddRecipe(typeof(T), Wrap(factory));

    public static void AddRecipe<T>(Func<Promise<T>> factory) => AddRecipe(typeof(T), Wrap(factory));

    public static void AddRecipe<T>(Func<Task<T>> factory) => AddRecipe(typeof(T), Wrap(factory));

    public static void OverrideRecipe<T>(Func<T> factory) => OverrideRecipe(typeof(T), Wrap(factory));

    public static void OverrideRecipe<T>(Func<Promise<T>> factory) => OverrideRecipe(typeof(T), Wrap(factory));

    public static void OverrideRecipe<T>(Func<Task<T>> factory) => OverrideRecipe(typeof(T), Wrap(factory));

    public static bool HasRecipeFor(Type type) => Own.InitFormulas.ContainsKey(type);

    public static bool DoesImplement<T>(Type type) => type.IsAssignableTo(typeof(T));

    /// <summary>Opens the gate: what was requested so far is built now, and no recipe may change any more.</summary>
    public static void Initialize()
    {
        try
        {
            InstallLogHook();
            Own.RecipePromise.Resolve();
        }
        catch (Exception error)
        {
            Own.RecipePromise.TryReject(error);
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
        AssertOpen();
        Own.InitFormulas.Add(type, recipe);
    }

    private static void OverrideRecipe(Type type, Func<Promise<object?>> recipe)
    {
        AssertOpen();
        Own.InitFormulas[type] = recipe;
    }

    private static void AssertOpen() =>
        Contract.Assert(Own.RecipePromise.IsPending, "Recipes cannot be changed after Initialize is called");
}
