using System.Collections;
using System.Globalization;
using Orvo.Core.Extensions;

namespace Orvo.Workflow;

/// <summary>What a tick has changed, from the narrowest scope to the widest. In a tick, each fiber that is due takes a
/// step.</summary>
public enum StateModified
{
    Unchanged,
    FiberScope,
    WorkflowScope,
    GlobalScope,
    SideEffects,
}

/// <summary>The state of a learner's workflows: a tree of maps, as the cloud stores it, and the changes of the current
/// tick.</summary>
public sealed class State
{
    /// <summary>The key of the tree's version.</summary>
    public const string SequentialKey = "seq";

    /// <summary>The key of the learner's variables.</summary>
    public const string GlobalKey = "global";

    /// <summary>The key of all fibers, which are runs of workflows, by id.</summary>
    public const string FiberKey = "fib";

    /// <summary>The key of the workflows' variables.</summary>
    public const string FlowKey = "flow";

    /// <summary>The key of a fiber's next step. Without one the fiber has ended.</summary>
    public const string FiberProgramCounterKey = "_pc";

    /// <summary>The key of the time at which a fiber wants to run, in seconds since <see
    /// cref="FiberPriorityReferenceTime"/>.</summary>
    public const string FiberPriorityKey = "_prio";

    /// <summary>The key of a fiber's group. The fibers of a group can be ended or merged together.</summary>
    public const string FiberGroupKey = "_group";

    /// <summary>The key of the event for which a fiber waits.</summary>
    public const string FiberDispatchEventKey = "_dispatch_event";

    /// <summary>The key of the queue in which a fiber waits for an event that only one of them gets.</summary>
    public const string FiberQueueKey = "_queue_id";

    /// <summary>The key of a fiber's priority in its queue.</summary>
    public const string FiberQueuePriority = "_queue_prio";

    /// <summary>The key of the name that a developer gave to the fiber's current node.</summary>
    public const string FiberNodeLAbel = "_node";

    /// <summary>The key of the event that wakes a fiber. Never stored; it is compared with the event for which the
    /// fiber waits by then.</summary>
    public const string FiberWokenByKey = "_woken_by";

    /// <summary>The key of the new fiber's name in a fork.</summary>
    public const string FiberNameKey = "_name";

    /// <summary>The time from which <see cref="FiberPriorityKey"/> counts.</summary>
    public static readonly DateTime FiberPriorityReferenceTime = new(2021, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    /// <summary>Stands for all workflows in <see cref="_changedWorkflows"/>.</summary>
    private const string AllWorkflows = "";

    private readonly List<Action<IWorkflowEffectDelegate>> _sideEffects = [];
    private readonly List<Action<IWorkflowEffectDelegate>> _commitCallbacks = [];

    /// <summary>The steps at which fibers were before this tick, if it has changed them.</summary>
    private readonly Dictionary<string, string?> _previousAddresses = [];

    /// <summary>The paths of values that have changed since the state was stored.</summary>
    private readonly HashSet<string> _changedPaths = [];

    /// <summary>Fibers that wait for a time. They only have to run earlier if a variable of their workflow or learner
    /// changes.</summary>
    private readonly HashSet<string> _sleepingFibers = [];

    /// <summary>The workflows whose variables changed in the last tick.</summary>
    private HashSet<string> _changedWorkflows = [];

    /// <summary>The workflows whose variables have changed in this tick.</summary>
    private HashSet<string> _changingWorkflows = [];

    public State(object? root = null) => Root = CloneState(root) as Dictionary<string, object?> ?? [];

    public Dictionary<string, object?> Root { get; }

    public Dictionary<string, object?> Fibers => Get(FiberKey) ?? [];

    /// <summary>The tree's version, or null before it was first stored.</summary>
    public string? Sequence => Get<string>(SequentialKey);

    /// <summary>The widest scope that this tick has changed.</summary>
    public StateModified WasModified { get; private set; }

    /// <summary>The time of the next tick, or null for as soon as possible.</summary>
    public DateTime? DidYieldUntil { get; private set; }

    /// <summary>Whether this tick has effects, for which the state has to be stored first.</summary>
    public bool HasSideEffects => _sideEffects.Count > 0;

    internal IReadOnlyDictionary<string, string?> PreviousAddresses => _previousAddresses;

    public void BeginTick(DateTime defaultYield)
    {
        WasModified = StateModified.Unchanged;
        DidYieldUntil = defaultYield;
        _sideEffects.Clear();
        _previousAddresses.Clear();
        (_changedWorkflows, _changingWorkflows) = (_changingWorkflows, _changedWorkflows);
        _changingWorkflows.Clear();
    }

    /// <summary>Marks the value at a path as changed.</summary>
    public void DidModify(StateModified scope, params ReadOnlySpan<string> path)
    {
        DidYieldUntil = null;
        WasModified = scope > WasModified ? scope : WasModified;
        if (path.Length == 0)
            return;
        _changedPaths.Add(string.Join('/', path!));
        if (path[0] == FiberKey)
            _sleepingFibers.Remove(path[1]);
        else
            MarkChanged(path[0] == FlowKey ? path[1] : AllWorkflows);
    }

    /// <summary>Lets the workflow's sleeping fibers run in the next tick.</summary>
    public void MarkChanged(string workflowId = AllWorkflows) => _changingWorkflows.Add(workflowId);

    public void MarkSleeping(string fiberId) => _sleepingFibers.Add(fiberId);

    public bool IsSleeping(string fiberId, ReadOnlySpan<char> workflowId) =>
        _sleepingFibers.Contains(fiberId) && (_changedWorkflows.Count == 0 ||
            !_changedWorkflows.Contains(AllWorkflows) &&
            !_changedWorkflows.GetAlternateLookup<ReadOnlySpan<char>>().Contains(workflowId));

    /// <summary>Adds an effect, which is executed once the state is stored.</summary>
    /// <param name="action">Executes the effect. If null, the state is only stored.</param>
    /// <param name="requireTransaction">Whether the state has to be stored before the next tick.</param>
    public void AddSideEffect(Action<IWorkflowEffectDelegate>? action, bool requireTransaction)
    {
        DidModify(StateModified.SideEffects);
        var actions = requireTransaction ? _sideEffects : _commitCallbacks;
        if (action is not null || actions.Count == 0)
            actions.Add(action ?? (static _ => { }));
    }

    public void YieldUntil(DateTime deadline)
    {
        if (DidYieldUntil > deadline)
            DidYieldUntil = deadline;
    }

    /// <summary>Removes and returns the effects to execute once the state is stored.</summary>
    public IReadOnlyList<Action<IWorkflowEffectDelegate>> DrainEffects()
    {
        Action<IWorkflowEffectDelegate>[] drained = [.. _sideEffects, .. _commitCallbacks];
        _sideEffects.Clear();
        _commitCallbacks.Clear();
        return drained;
    }

    /// <summary>Removes and returns the changes to write, by path. Their values must not be changed until they are
    /// written.</summary>
    public Dictionary<string, object?> DrainChanges()
    {
        var changes = _changedPaths.ToDictionary(static path => path, path => Get<object>(path.Split('/')));
        _changedPaths.Clear();
        return changes;
    }

    /// <summary>The map at a path, which is created if needed. Null if the path leads through another kind of
    /// value.</summary>
    public Dictionary<string, object?>? Get(params ReadOnlySpan<string> path)
    {
        var map = Root;
        foreach (var name in path)
        {
            if (!map.TryGetValue(name, out var value) || value is null)
                map[name] = value = new Dictionary<string, object?>();
            if (value is not Dictionary<string, object?> inner)
                return null;
            map = inner;
        }

        return map;
    }

    /// <summary>The value at a path, or the default if there is none of this type.</summary>
    public T? Get<T>(params ReadOnlySpan<string> path) =>
        Get(path[..^1])?.GetValueOrDefault(path[^1]) is T value ? value : default;

    /// <summary>The value at a path, which is created if needed.</summary>
    public T? GetOrCreate<T>(Func<T> factory, params ReadOnlySpan<string> path)
    {
        if (Get(path[..^1]) is { } map && map.GetValueOrDefault(path[^1]) is null)
            map[path[^1]] = factory();
        return Get<T>(path);
    }

    /// <summary>Copies a value without its empty members.</summary>
    public static object? CloneState(object? value)
    {
        var members = value switch
        {
            IEnumerable<KeyValuePair<string, object?>> map => map,
            // The cloud returns a map whose names are numbers as a list.
            IList list => list.Cast<object?>().Select(static (item, i) =>
                KeyValuePair.Create(i.ToString(CultureInfo.InvariantCulture), item)),
            _ => null,
        };
        if (members is null)
            return value;
        Dictionary<string, object?> copy = [];
        foreach (var (name, member) in members)
        {
            if (CloneState(member) is { } clone)
                copy.Add(name, clone);
        }

        return copy.Count > 0 ? copy : null;
    }

    /// <summary>Formats a value for the log.</summary>
    public static string StateToString(object? value) => value switch
    {
        null => "null",
        string text => $"'{text}'",
        IEnumerable<KeyValuePair<string, object?>> map =>
            $"{{{string.Join(", ", map.Select(static m => $"'{m.Key}': {StateToString(m.Value)}"))}}}",
        _ => ToText(value),
    };

    public static string ToText(object? value) => value switch
    {
        null => "",
        string text => text,
        DateTime date => date.ToRoundTripString(),
        _ => Convert.ToString(value, CultureInfo.InvariantCulture) ?? "",
    };

    /// <summary>Copies an event's parameters to the variables of the fiber that it starts or wakes.</summary>
    public static Dictionary<string, object?> EventParametersToFiberData(
        Dictionary<string, object?> parameters, Dictionary<string, object?> fiberData)
    {
        foreach (var (name, value) in parameters)
            fiberData.Add(VariableNames.ToKey(name), value is bool flag ? flag ? "1" : "0" : ToText(value));
        return fiberData;
    }

    /// <summary>The time at which a fiber wants to run. Fibers without one come last.</summary>
    public static double GetFiberPriority(IReadOnlyDictionary<string, object?>? fiberData) =>
        fiberData?.GetValueOrDefault(FiberPriorityKey) as double? ?? double.MaxValue;

    /// <summary>Notes at which step a fiber is, before the tick changes it.</summary>
    internal void RecordAddress(string fiberId) => _previousAddresses.TryAdd(
        fiberId, (Fibers.GetValueOrDefault(fiberId) as Dictionary<string, object?>)?
            .GetValueOrDefault(FiberProgramCounterKey) as string);

}
