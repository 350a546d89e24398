namespace Orvo.Core;

public static class UnawaitedTasks
{
    /// <summary>For whoever does not wait for the task: what goes wrong is logged, and everything else goes
    /// on.</summary>
    public static async void LogErrors(this Task task)
    {
        try
        {
            await task;
        }
        catch (Exception error)
        {
            Log.Failure(error);
        }
    }
}
