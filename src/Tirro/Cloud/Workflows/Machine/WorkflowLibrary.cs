namespace Orvo.Workflow;

/// <summary>A compiled workflow.</summary>
public sealed class WorkflowProgram
{
    public required string Id { get; init; }

    public WorkflowDeployment? Deploy { get; init; }

    /// <summary>The steps by their addresses: "workflow/node/" for the first one of a node, followed by the step's name
    /// for the others.</summary>
    public required IReadOnlyDictionary<string, IWorkflowNode> ProgramNodes { get; init; }

    public required IReadOnlyList<EventTrigger> Triggers { get; init; }
}

/// <summary>The compiled workflows that run on this device. Immutable, so that it can be replaced as a whole while they
/// run.</summary>
public sealed class WorkflowLibrary
{
    private readonly Dictionary<string, WorkflowProgram> _programs;
    private readonly HashSet<string> _foreign;
    private readonly ILookup<string, EventTrigger> _triggers;

    /// <param name="programs">One for each workflow.</param>
    /// <param name="foreign">Workflows that can't run here now, but may do so on another device or later. Their fibers
    /// are left unchanged.</param>
    public WorkflowLibrary(IEnumerable<WorkflowProgram> programs, IEnumerable<string> foreign)
    {
        _programs = programs.ToDictionary(static p => p.Id);
        _foreign = [.. foreign];
        _triggers = _programs.Values.SelectMany(static p => p.Triggers).Distinct().ToLookup(static t => t.EventName);
    }

    public static WorkflowLibrary Empty { get; } = new([], []);

    public IReadOnlyCollection<WorkflowProgram> Programs => _programs.Values;

    public IEnumerable<EventTrigger> TriggersOf(string eventName) => _triggers[eventName];

    /// <summary>Returns the id of the workflow to which a step's address belongs.</summary>
    public static ReadOnlySpan<char> WorkflowOf(string address) =>
        address.AsSpan(0, address.IndexOf('/') is var end and >= 0 ? end : address.Length);

    /// <summary>Whether the address belongs to a workflow that can't run on this device now.</summary>
    public bool IsForeign(string address) =>
        _foreign.Count > 0 &&
        _foreign.GetAlternateLookup<ReadOnlySpan<char>>().Contains(WorkflowOf(address));

    public WorkflowProgram? ProgramOf(string address) => _programs.GetAlternateLookup<ReadOnlySpan<char>>()
        .TryGetValue(WorkflowOf(address), out var program) ? program : null;

    /// <summary>Returns the step at an address, or null if there is none.</summary>
    public IWorkflowNode? Find(string address) => ProgramOf(address)?.ProgramNodes.GetValueOrDefault(address);

    /// <summary>Returns a library without this program, or this one if it doesn't contain it.</summary>
    public WorkflowLibrary Without(WorkflowProgram program) =>
        _programs.GetValueOrDefault(program.Id) == program
            ? new(Programs.Where(p => p != program), _foreign)
            : this;
}
