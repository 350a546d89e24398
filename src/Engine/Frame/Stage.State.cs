namespace Engine;

public sealed partial class Stage
{
    private readonly Dictionary<Type, object> _states = [];

    /// <summary>What a static class keeps while the program runs: one of each type, made when it is first asked for,
    /// and gone with the stage. From any thread.</summary>
    public static T GetState<T>() where T : class, new()
    {
        var states = Running._states;
        lock (states)
        {
            if (states.TryGetValue(typeof(T), out var known))
                return (T)known;
            T made = new();
            states.Add(typeof(T), made);
            return made;
        }
    }

    /// <summary>Everything that began with <see cref="GetState"/> begins anew, as in another run of the program.</summary>
    public void ClearStates()
    {
        // As one ends it may ask for another, and so may a thread that is still at work.
        IDisposable[] ended;
        lock (_states)
            ended = [.. _states.Values.OfType<IDisposable>()];
        foreach (var state in ended)
            state.Dispose();
        lock (_states)
            _states.Clear();
    }
}
