using Orvo.Workflow;

namespace Ostra.Cloud.Firebase;

/// <summary>Events that the cloud has left in a learner's state for the device to track.</summary>
internal static class RemoteTriggers
{
    private const string Key = "remote_trigger";
    private const string Acknowledged = "ACK";

    /// <summary>They are tracked when it is stored that they were taken. True if there were any.</summary>
    public static bool ProcessPending(State state, WorkflowVirtualMachine machine)
    {
        if (state.Root.GetValueOrDefault(Key) is not Dictionary<string, object?> events)
            return false;
        foreach (var (name, parameters) in events)
        {
            state.AddSideEffect(
                _ => machine.Track(
                    name, parameters as Dictionary<string, object?> ?? [], Stage.Running.Clock.UtcNow.UtcDateTime),
                requireTransaction: false);
        }

        state.Root[Key] = Acknowledged;
        state.DidModify(StateModified.SideEffects, Key);
        return true;
    }
}
