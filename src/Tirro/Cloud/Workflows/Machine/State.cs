using System.Collections;
using System.Globalization;

namespace Orvo.Workflow;

/// What a tick has changed, the farthest-reaching last.
public enum StateModified
{
    Unchanged,
    FiberScope,
    WorkflowScope,
    GlobalScope,
    SideEffects,
}

/// All that one learner's workflows know: a tree of maps, as the cloud keeps it, and what the present tick makes of it.
public sealed class State
{
    /// Counts the versions of the whole tree.
    public const string SequentialKey = "seq";
    public const string GlobalKey = "global";
    public const string FiberKey = "fib";
    public const string FlowKey = "flow";

    /// The step that a fiber takes next; without one it has ended.
    public const string FiberProgramCounterKey = "_pc";

    /// When a fiber wants to run, in seconds since <see cref="FiberPriorityReferenceTime"/>.
    public const string FiberPriorityKey = "_prio";
    public const string FiberGroupKey = "_group";
    public const string FiberDispatchEventKey = "_dispatch_event";
    public const string FiberQueueKey = "_queue_id";
    public const string FiberQueuePriority = "_queue_prio";
    public const string FiberNodeLabel = "_node";

    /// Never stored: what wakes a fiber names the event that the fiber must still be waiting for.
    public const string FiberWokenByKey = "_woken_by";

    /// For a fork: what the new fiber is called.
    public const string FiberNameKey = "_name";

    public static readonly DateTime FiberPriorityReferenceTime = new(2021, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    private readonly List<Action<IWorkflowEffectDelegate>> _sideEffects = [];
    private readonly List<Action<IWorkflowEffectDelegate>> _commitCallbacks = [];

    /// Where fibers stood before this tick, as far as it touched them.
    private readonly Dictionary<string, string?> _before = [];

    public State(object? root = null) => Root = ToMap(root) ?? [];

    public Dictionary<string, object?> Root { get; }

    public Dictionary<string, object?> Fibers => Map(FiberKey) ?? [];

    public string? Sequence => Root.GetValueOrDefault(SequentialKey) as string;

    public StateModified WasModified { get; private set; }

    /// When the machine wants to tick again; none for as soon as possible.
    public DateTime? DidYieldUntil { get; private set; }

    /// Something happens by this tick, for which the state must be stored first.
    public bool HasSideEffects => _sideEffects.Count > 0;

    internal IReadOnlyDictionary<string, string?> Before => _before;

    public void BeginTick(DateTime defaultYield)
    {
        WasModified = StateModified.Unchanged;
        DidYieldUntil = defaultYield;
        _sideEffects.Clear();
        _before.Clear();
    }

    public void DidModify(StateModified scope)
    {
        DidYieldUntil = null;
        WasModified = scope > WasModified ? scope : WasModified;
    }

    /// Without an action it only asks for the state to be stored.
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

    /// What shall happen once the state is stored, each only once.
    public IReadOnlyList<Action<IWorkflowEffectDelegate>> DrainEffects()
    {
        Action<IWorkflowEffectDelegate>[] drained = [.. _sideEffects, .. _commitCallbacks];
        _sideEffects.Clear();
        _commitCallbacks.Clear();
        return drained;
    }

    /// The map at a path, made where there is none; none where something else stands.
    public Dictionary<string, object?>? Map(params ReadOnlySpan<string> path)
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

    /// A copy of the top of the tree takes the place of what may be on its way to the cloud.
    public void SetGlobal(string name, string? value) =>
        Root[GlobalKey] = new Dictionary<string, object?>(Map(GlobalKey) ?? []) { [name] = value };

    /// What is written to the cloud. The maps below the top are shared, so nothing may change them meanwhile.
    public Dictionary<string, object?> Clone() =>
        new(Root.Where(static entry => entry.Value is not (null or Dictionary<string, object?> { Count: 0 })));

    /// A copy that nobody else changes.
    public static Dictionary<string, object?>? ToMap(object? value)
    {
        switch (value)
        {
            case IEnumerable<KeyValuePair<string, object?>> map:
                return map.ToDictionary(static m => m.Key, static m => ToValue(m.Value));
            // A map whose names are numbers comes as a list.
            case IList list:
                Dictionary<string, object?> items = [];
                for (var i = 0; i < list.Count; i++)
                    if (list[i] is { } item)
                        items.Add(i.ToString(CultureInfo.InvariantCulture), ToValue(item));
                return items;
            default:
                return null;
        }

        static object? ToValue(object? value) => ToMap(value) ?? value;
    }

    public static string ToText(object? value) => value switch
    {
        null => "",
        string text => text,
        DateTime date => date.ToString("O", CultureInfo.InvariantCulture),
        _ => Convert.ToString(value, CultureInfo.InvariantCulture) ?? "",
    };

    internal void NoteAddress(string fiberId) => _before.TryAdd(
        fiberId, (Fibers.GetValueOrDefault(fiberId) as Dictionary<string, object?>)?
            .GetValueOrDefault(FiberProgramCounterKey) as string);
}
