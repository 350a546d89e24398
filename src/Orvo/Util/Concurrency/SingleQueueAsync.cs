/*
 * Chains each operation to the task of the one before, so that they run in the order of the
 * Enqueue calls.
 */
namespace Orvo.Concurrency;

/// <summary>Runs asynchronous operations one after another, even if one has failed.</summary>
public sealed class SingleQueueAsync
{
    private Task _queue = Task.CompletedTask;

    public Task Enqueue(Func<Task> queueAction) => _queue = InvokeQueued(_queue, queueAction);

    private static async Task InvokeQueued(Task previous, Func<Task> queueAction)
    {
        // With nothing pending, the action starts within the Enqueue call itself.
        if (!previous.IsCompleted)
        {
            try
            {
                await previous;
            }
            catch (Exception error)
            {
                // Swallowed here so that the next operation still runs; the earlier caller's task
                // keeps the error.
                Log.Error(error);
            }
        }

        await queueAction();
    }
}
