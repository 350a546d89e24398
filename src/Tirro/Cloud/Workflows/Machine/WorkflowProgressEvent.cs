using Orvo.Remoting.Analytics;

namespace Orvo.Workflow;

/// <summary>A run of a workflow has come from one of its nodes to another.</summary>
public sealed class WorkflowProgressEvent : ITypedEvent
{
    public readonly string Fiber;
    public readonly string? Workflow;

    /// <summary>None as it begins.</summary>
    public readonly string? From;

    /// <summary>None as it ends.</summary>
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
