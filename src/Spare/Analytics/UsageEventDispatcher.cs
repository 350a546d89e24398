namespace Orvo.Usage;

/// <summary>Notifies observers of events that the scene triggers by name.</summary>
public sealed class UsageEventDispatcher
{
    private readonly Dictionary<string, Action<string>> _actions = [];

    public static UsageEventDispatcher Instance => Stage.GetState<UsageEventDispatcher>();

    public static void TriggerUsageEvent(string name) => Instance._actions.GetValueOrDefault(name).InvokeAll(name);

    public static void AddObserver(string name, Action<string> action) =>
        Instance._actions[name] = Instance._actions.GetValueOrDefault(name) + action;

    public static void RemoveObserver(string name, Action<string> action)
    {
        if (!Instance._actions.TryGetValue(name, out var actions))
            return;
        if (actions - action is { } remaining)
            Instance._actions[name] = remaining;
        else
            Instance._actions.Remove(name);
    }
}

/// <summary>Raises a named event when its object becomes active, and another when it becomes inactive.</summary>
public sealed class UsageEventTrigger : StateBehaviour
{
    /// <summary>The name of the event for becoming active, or empty for none.</summary>
    public string Enter { get; set; } = "";

    /// <summary>The name of the event for becoming inactive, or empty for none.</summary>
    public string Exit { get; set; } = "";

    /// <summary>The time before an event is raised, in seconds of the scaled clock.</summary>
    public float Delay { get; set; } = 0.5f;

    public void TriggerEnter() => UsageEventDispatcher.TriggerUsageEvent(Enter);

    public void TriggerExit() => UsageEventDispatcher.TriggerUsageEvent(Exit);

    protected override void OnEnter()
    {
        if (Enter.Length > 0)
            Stage.Running.Delays.Call(Delay, TriggerEnter);
    }

    protected override void OnExit()
    {
        if (Exit.Length > 0)
            Stage.Running.Delays.Call(Delay, TriggerExit);
    }
}
