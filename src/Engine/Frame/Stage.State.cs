namespace Engine;

// Holds the state of static classes.
public sealed partial class Stage
{
    private readonly Dictionary<Type, object> _states = [];

    /// <summary>Returns the stage's only object of this type, which is created on the first call and disposed with the
    /// stage. Static classes keep their state there and not in static fields. It can be called from any
    /// thread.</summary>
    public static T GetState<T>() where T : class, new() => Running.GetOrCreateState<T>();

    /// <summary>As <see cref="GetState"/>, but null if no stage is running.</summary>
    public static T? GetStateOrNull<T>() where T : class, new() => Current?.GetOrCreateState<T>();

    /// <summary>Disposes the objects that <see cref="GetState"/> has made, as a restart of the program would.</summary>
    public void ClearStates()
    {
        // An object may make others while it is disposed, and so may other threads.
        IDisposable[] disposables;
        lock (_states)
            disposables = [.. _states.Values.OfType<IDisposable>()];
        foreach (var state in disposables)
            state.Dispose();
        lock (_states)
            _states.Clear();
    }

    private T GetOrCreateState<T>() where T : class, new()
    {
        lock (_states)
        {
            if (_states.TryGetValue(typeof(T), out var existing))
                return (T)existing;
            T created = new();
            _states.Add(typeof(T), created);
            return created;
        }
    }
}
