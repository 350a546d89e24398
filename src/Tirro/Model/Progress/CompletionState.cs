/*
 * Tells whether something is completed; Incompleted is zero, hence the default for a missing
 * entry.
 */
namespace Tirro.Model;

public enum CompletionState
{
    Incompleted,
    Completed,
}
