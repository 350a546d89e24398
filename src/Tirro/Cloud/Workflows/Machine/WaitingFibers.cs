using System.Globalization;

namespace Orvo.Workflow;

/// <summary>Finds the fibers that wait for an event.</summary>
internal sealed class WaitingFibers
{
    private const int LowestPriority = -1;

    /// <summary>The triggers by fiber, so that each pattern is parsed only once.</summary>
    private Dictionary<string, EventTrigger> _triggers = [];

    public static ILookup<string, EventTrigger> None { get; } =
        Array.Empty<EventTrigger>().ToLookup(static t => t.EventName);

    /// <summary>The triggers of waiting fibers, by the event's name. Of the fibers in a queue only the first one gets
    /// the event.</summary>
    public ILookup<string, EventTrigger> FindTriggers(State state)
    {
        Dictionary<string, EventTrigger> found = [];
        Dictionary<string, (int Priority, string Id)> queues = [];
        foreach (var (id, value) in state.Fibers)
        {
            if (value is not Dictionary<string, object?> fiber
                || fiber.GetValueOrDefault(State.FiberDispatchEventKey) is not string { Length: > 0 } pattern)
            {
                continue;
            }

            if (fiber.GetValueOrDefault(State.FiberQueueKey) is string { Length: > 0 } queue)
            {
                var priority = GetQueuePriority(fiber);
                if (queues.TryGetValue(queue, out var first) && first.Priority >= priority)
                    continue;
                // The id is null if the queue was empty so far.
                found.Remove(first.Id ?? "");
                queues[queue] = (priority, id);
            }

            found[id] = _triggers.TryGetValue(id, out var trigger) && trigger.Pattern == pattern ? trigger
                : new(pattern, id);
        }

        _triggers = found;
        return found.Values.ToLookup(static t => t.EventName);
    }

    private static int GetQueuePriority(Dictionary<string, object?> fiber) => int.TryParse(
        fiber.GetValueOrDefault(State.FiberQueuePriority) as string, CultureInfo.InvariantCulture, out var priority)
            ? priority
            : LowestPriority;
}
