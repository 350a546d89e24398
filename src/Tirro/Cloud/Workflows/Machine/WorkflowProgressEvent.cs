using Orvo.Remoting.Analytics;

namespace Orvo.Workflow;

/// <summary>Reports to analytics that a fiber, which is one run of a workflow, has moved from one node to
/// another.</summary>
public sealed class WorkflowProgressEvent : ITypedEvent
{
    public readonly string Fiber;
    public readonly string? Workflow;

    /// <summary>Null for a new fiber.</summary>
    public readonly string? From;

    /// <summary>Null if the fiber has ended.</summary>
    public readonly string? To;

    public WorkflowProgressEvent(string fiberId, string? oldAddress, string? newAddress)
    {
        Fiber = fiberId;
        Workflow = (oldAddress ?? newAddress)?.Split('/')[0];
        From = NodeOf(oldAddress);
        To = NodeOf(newAddress);
    }

    public bool IsIdentity => From == To;

    private static string? NodeOf(string? address) => address?.Split('/').ElementAtOrDefault(1);
}
