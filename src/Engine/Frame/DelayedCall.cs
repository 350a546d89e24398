/*
 * Couples an action with its due time in scaled seconds, by which Delays sorts and runs it.
 */
namespace Engine;

/// <summary>An action that runs later, unless it is cancelled.</summary>
public sealed class DelayedCall
{
    internal DelayedCall(double due, Action action)
    {
        DueTime = due;
        Action = action;
    }

    internal double DueTime { get; }
    internal Action? Action { get; private set; }

    /// <summary>
    /// Also stops a call that is already due in this frame, until Run reads the action.
    /// </summary>
    public void Cancel() => Action = null;

    internal void Run()
    {
        var action = Action;
        Action = null;
        try
        {
            action?.Invoke();
        }
        catch (Exception error)
        {
            // Not rethrown, so that Delays still runs the other due calls.
            LogOutput.WriteException(error, "Delayed call");
        }
    }
}
