using Orvo.Core.Extensions.Promise;
using Orvo.Remoting.Analytics;

namespace Modules.Init;

using Orvo.Core;

/// Gives every part of the application its collaborators by type. Recipes are registered first; once the gate is open,
/// a service is built on its first request, and all requests are answered with the same promise.
public static partial class ServiceManager
{
    private static readonly Dictionary<Type, Promise<object?>> InitState = [];
    private static readonly Dictionary<Type, object?> InitInstance = [];
    private static readonly Dictionary<Type, ServiceStartupStats> ServiceLoadTime = [];
    private static readonly List<(Type Dependent, Type Dependency)> Dependencies = [];
    private static readonly Observable<int> Requested = new();
    private static readonly Observable<int> Completed = new();

    private static Dictionary<Type, Func<Promise<object?>>>? _initFormulas;

    /// Pending until <see cref="Initialize"/>.
    private static Promise _recipePromise = new();

    private sealed class ServiceStartupStats
    {
        public DateTime Request { get; } = DateTime.Now;
        public DateTime Begin => Request;
        public DateTime Complete { get; set; }
    }

    /// How many different services were requested so far.
    public static IObservable<int> RequestedServices => Requested;

    /// How many builds have ended, well or not.
    public static IObservable<int> CompletedServices => Completed;

    /// Goes along with every report on a service.
    public static string? ConnectivityStatus { get; set; }

    private static Dictionary<Type, Func<Promise<object?>>> InitFormulas => _initFormulas ??= new()
    {
        [typeof(IAnalytics)] = () => InitAnalytics().ProcessTask().Then(object? (analytics) => analytics),
    };

    public static void AddRecipe<T>(Func<T> factory) => AddRecipe(typeof(T), Wrap(factory));

    public static void AddRecipe<T>(Func<Promise<T>> factory) => AddRecipe(typeof(T), Wrap(factory));

    public static void AddRecipe<T>(Func<Task<T>> factory) => AddRecipe(typeof(T), Wrap(factory));

    public static void OverrideRecipe<T>(Func<T> factory) => OverrideRecipe(typeof(T), Wrap(factory));

    public static void OverrideRecipe<T>(Func<Promise<T>> factory) => OverrideRecipe(typeof(T), Wrap(factory));

    public static void OverrideRecipe<T>(Func<Task<T>> factory) => OverrideRecipe(typeof(T), Wrap(factory));

    public static bool HasRecipeFor(Type type) => InitFormulas.ContainsKey(type);

    public static bool DoesImplement<T>(Type type) => type.IsAssignableTo(typeof(T));

    /// Opens the gate: what was requested so far is built now, and no recipe may change any more.
    public static void Initialize()
    {
        try
        {
            InstallLogHook();
            _ = InitFormulas;
            _recipePromise.Resolve();
        }
        catch (Exception error)
        {
            _recipePromise.TryReject(error);
            throw;
        }
    }

    /// For tests, each of which begins anew.
    internal static void Reset()
    {
        LogOutput.Listeners -= OnLogLine;
        _initFormulas = null;
        _recipePromise = new();
        InitState.Clear();
        InitInstance.Clear();
        ServiceLoadTime.Clear();
        Dependencies.Clear();
        Requested.Value = Completed.Value = 0;
        Analytics.Reset();
    }

    private static Func<Promise<object?>> Wrap<T>(Func<T> factory) => () => Promise<object?>.Resolved(factory());

    private static Func<Promise<object?>> Wrap<T>(Func<Promise<T>> factory) =>
        () => factory().Then(object? (value) => value);

    private static Func<Promise<object?>> Wrap<T>(Func<Task<T>> factory) =>
        () => factory().ProcessTask().Then(object? (value) => value);

    private static void AddRecipe(Type type, Func<Promise<object?>> recipe)
    {
        AssertOpen();
        InitFormulas.Add(type, recipe);
    }

    private static void OverrideRecipe(Type type, Func<Promise<object?>> recipe)
    {
        AssertOpen();
        InitFormulas[type] = recipe;
    }

    private static void AssertOpen() =>
        Contract.Assert(_recipePromise.IsPending, "Recipes cannot be changed after Initialize is called");
}
