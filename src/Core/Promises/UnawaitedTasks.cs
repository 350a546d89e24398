namespace Orvo.Core;

public static class UnawaitedTasks
{
    /// <summary>Logs the exception of a task that isn't awaited.</summary>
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
