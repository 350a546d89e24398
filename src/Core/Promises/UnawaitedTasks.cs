namespace Orvo.Core;

public static class UnawaitedTasks
{
    /// For whoever does not wait for the task: what goes wrong is logged, and everything else goes on.
    public static async void LogErrors(this Task task)
    {
        try
        {
            await task;
        }
        catch (Exception error)
        {
            Log.Error(error);
        }
    }
}
