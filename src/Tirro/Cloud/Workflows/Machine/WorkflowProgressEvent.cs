using Orvo.Remoting.Analytics;

namespace Orvo.Workflow;

/// A run of a workflow has come from one of its nodes to another.
public sealed class WorkflowProgressEvent : ITypedEvent
{
    public readonly string Fiber;
    public readonly string? Workflow;

    /// None as it begins.
    public readonly string? From;

    /// None as it ends.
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
