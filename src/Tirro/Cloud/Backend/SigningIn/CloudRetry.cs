namespace Ostra.Cloud.Firebase;

/// <summary>Repeats operations that fail without a network.</summary>
internal static class CloudRetry
{
    private const int MaxPauseSeconds = 60;

    /// <summary>Repeats an operation while it is needed. The pauses between the attempts grow, and each ends as soon as
    /// the cloud can be reached again.</summary>
    public static async Task RetryWhile(this global::Backend.Cloud cloud, Func<bool> isNeeded, Func<Task> operation)
    {
        var time = Stage.Running.Clock.Provider;
        Backoff backoff = new(1, MaxPauseSeconds);
        cloud.Connected += backoff.EndWait;
        try
        {
            while (isNeeded())
            {
                await backoff.Wait(backoff.NextPause(), time);
                if (isNeeded())
                    await operation();
            }
        }
        finally
        {
            cloud.Connected -= backoff.EndWait;
        }
    }
}
