using Orvo.Workflow;

namespace Ostra.Cloud.Firebase;

/// <summary>Tracks events that the cloud has stored in a learner's state for the device.</summary>
internal static class RemoteTriggers
{
    private const string Key = "remote_trigger";
    private const string Acknowledged = "ACK";

    /// <summary>Removes the events from the state, and tracks them once that is stored. Returns false if there were
    /// none.</summary>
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
