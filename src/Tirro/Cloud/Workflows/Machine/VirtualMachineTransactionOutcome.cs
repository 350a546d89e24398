namespace Orvo.Workflow;

/// <summary>What has become of a state that was sent to the cloud.</summary>
public enum VirtualMachineTransactionOutcome
{
    Pending,

    /// <summary>Another device has stored a state since this one was read.</summary>
    SequentialInconsistency,
    WriteError,
    Commit,
}
