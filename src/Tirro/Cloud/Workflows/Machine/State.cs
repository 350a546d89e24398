using System.Collections;
using System.Globalization;
using Orvo.Core.Extensions;

namespace Orvo.Workflow;

/// <summary>What a tick has changed, the farthest-reaching last.</summary>
public enum StateModified
{
    Unchanged,
    FiberScope,
    WorkflowScope,
    GlobalScope,
    SideEffects,
}

/// <summary>All that one learner's workflows know: a tree of maps, as the cloud keeps it, and what the present tick
/// makes of it.</summary>
public sealed class State
{
    /// <summary>Counts the versions of the whole tree.</summary>
    public const string SequentialKey = "seq";
    public const string GlobalKey = "global";
    public const string FiberKey = "fib";
    public const string FlowKey = "flow";

    /// <summary>The step that a fiber takes next; without one it has ended.</summary>
    public const string FiberProgramCounterKey = "_pc";

    /// <summary>When a fiber wants to run, in seconds since <see cref="FiberPriorityReferenceTime"/>.</summary>
    public const string FiberPriorityKey = "_prio";
    public const string FiberGroupKey = "_group";
    public const string FiberDispatchEventKey = "_dispatch_event";
    public const string FiberQueueKey = "_queue_id";
    public const string FiberQueuePriority = "_queue_prio";
    public const string FiberNodeLAbel = "_node";

    /// <summary>Never stored: what wakes a fiber names the event that the fiber must still be waiting for.</summary>
    public const string FiberWokenByKey = "_woken_by";

    /// <summary>For a fork: what the new fiber is called.</summary>
    public const string FiberNameKey = "_name";

    public static readonly DateTime FiberPriorityReferenceTime = new(2021, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    /// <summary>In the place of a workflow.</summary>
    private const string AllWorkflows = "";

    private readonly List<Action<IWorkflowEffectDelegate>> _sideEffects = [];
    private readonly List<Action<IWorkflowEffectDelegate>> _commitCallbacks = [];

    /// <summary>Where fibers stood before this tick, as far as it touched them.</summary>
    private readonly Dictionary<string, string?> _before = [];

    /// <summary>Paths of what is not as it was stored.</summary>
    private readonly HashSet<string> _changed = [];

    /// <summary>Fibers that wait for a time, and for nothing else unless a variable of their workflow or their learner
    /// changes.</summary>
    private readonly HashSet<string> _sleepingFibers = [];

    /// <summary>Workflows whose variables have changed in the last tick, and in this one. Those of the learner are
    /// everybody's.</summary>
    private HashSet<string> _changedWorkflows = [];
    private HashSet<string> _changingWorkflows = [];

    public State(object? root = null) => Root = CloneState(root) as Dictionary<string, object?> ?? [];

    public Dictionary<string, object?> Root { get; }

    public Dictionary<string, object?> Fibers => Get(FiberKey) ?? [];

    public string? Sequence => Get<string>(SequentialKey);

    public StateModified WasModified { get; private set; }

    /// <summary>When the machine wants to tick again; none for as soon as possible.</summary>
    public DateTime? DidYieldUntil { get; private set; }

    /// <summary>Something happens by this tick, for which the state must be stored first.</summary>
    public bool HasSideEffects => _sideEffects.Count > 0;

    internal IReadOnlyDictionary<string, string?> Before => _before;

    public void BeginTick(DateTime defaultYield)
    {
        WasModified = StateModified.Unchanged;
        DidYieldUntil = defaultYield;
        _sideEffects.Clear();
        _before.Clear();
        (_changedWorkflows, _changingWorkflows) = (_changingWorkflows, _changedWorkflows);
        _changingWorkflows.Clear();
    }

    /// <summary>What stands at the path is another value now.</summary>
    public void DidModify(StateModified scope, params ReadOnlySpan<string> path)
    {
        DidYieldUntil = null;
        WasModified = scope > WasModified ? scope : WasModified;
        if (path.Length == 0)
            return;
        _changed.Add(string.Join('/', path!));
        if (path[0] == FiberKey)
            _sleepingFibers.Remove(path[1]);
        else
            MarkChanged(path[0] == FlowKey ? path[1] : AllWorkflows);
    }

    /// <summary>Whoever waits there looks again in the next tick.</summary>
    public void MarkChanged(string workflowId = AllWorkflows) => _changingWorkflows.Add(workflowId);

    public void MarkSleeping(string fiberId) => _sleepingFibers.Add(fiberId);

    public bool IsSleeping(string fiberId, ReadOnlySpan<char> workflowId) =>
        _sleepingFibers.Contains(fiberId) && (_changedWorkflows.Count == 0 ||
            !_changedWorkflows.Contains(AllWorkflows) && !_changedWorkflows.GetAlternateLookup<ReadOnlySpan<char>>().Contains(workflowId));

    /// <summary>Without an action it only asks for the state to be stored.</summary>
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

    /// <summary>What shall happen once the state is stored, each only once.</summary>
    public IReadOnlyList<Action<IWorkflowEffectDelegate>> DrainEffects()
    {
        Action<IWorkflowEffectDelegate>[] drained = [.. _sideEffects, .. _commitCallbacks];
        _sideEffects.Clear();
        _commitCallbacks.Clear();
        return drained;
    }

    /// <summary>What has to be written so that the same is stored. Nothing may change these values until that is
    /// done.</summary>
    public Dictionary<string, object?> DrainChanges()
    {
        var changes = _changed.ToDictionary(static path => path, path => Get<object>(path.Split('/')));
        _changed.Clear();
        return changes;
    }

    /// <summary>The map at a path, made where there is none; none where something else stands.</summary>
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

    /// <summary>The value at a path; none where there is none of this kind.</summary>
    public T? Get<T>(params ReadOnlySpan<string> path) =>
        Get(path[..^1])?.GetValueOrDefault(path[^1]) is T value ? value : default;

    /// <summary>The same, but where there is nothing yet, something is put there.</summary>
    public T? GetOrCreate<T>(Func<T> factory, params ReadOnlySpan<string> path)
    {
        if (Get(path[..^1]) is { } map && map.GetValueOrDefault(path[^1]) is null)
            map[path[^1]] = factory();
        return Get<T>(path);
    }

    /// <summary>A copy that nobody else changes, without what holds nothing.</summary>
    public static object? CloneState(object? value)
    {
        var members = value switch
        {
            IEnumerable<KeyValuePair<string, object?>> map => map,
            // A map whose names are numbers comes as a list.
            IList list => list.Cast<object?>().Select(static (item, i) =>
                KeyValuePair.Create(i.ToString(CultureInfo.InvariantCulture), item)),
            _ => null,
        };
        if (members is null)
            return value;
        Dictionary<string, object?> copy = [];
        foreach (var (name, member) in members)
        {
            if (CloneState(member) is { } kept)
                copy.Add(name, kept);
        }

        return copy.Count > 0 ? copy : null;
    }

    /// <summary>For people who look for a fault.</summary>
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

    /// <summary>What an event tells becomes variables of the fiber that it starts or wakes.</summary>
    public static Dictionary<string, object?> EventParametersToFiberData(
        Dictionary<string, object?> parameters, Dictionary<string, object?> fiberData)
    {
        foreach (var (name, value) in parameters)
            fiberData.Add(Names.ToKey(name), value is bool flag ? flag ? "1" : "0" : ToText(value));
        return fiberData;
    }

    /// <summary>Whoever wants nothing goes last.</summary>
    public static double GetFiberPriority(IReadOnlyDictionary<string, object?>? fiberData) =>
        fiberData?.GetValueOrDefault(FiberPriorityKey) as double? ?? double.MaxValue;

    internal void NoteAddress(string fiberId) => _before.TryAdd(
        fiberId, (Fibers.GetValueOrDefault(fiberId) as Dictionary<string, object?>)?
            .GetValueOrDefault(FiberProgramCounterKey) as string);

}
