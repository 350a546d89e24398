using System.Diagnostics;

namespace Backend;

/// <summary>Runs jobs that need much processor time, such as hashing passwords, on a limited number of cores. Further
/// jobs wait in a fair queue, in which network addresses and accounts take turns.</summary>
/// <param name="maxRunning">How many jobs run at the same time.</param>
internal sealed class CpuQueue(int maxRunning)
{
    private readonly Lock _lock = new();
    private readonly FairQueue<TaskCompletionSource> _waiting = new();
    private int _freeCount = maxRunning;

    /// <param name="account">The account on whose behalf the job runs; empty if all accounts at the network address
    /// share one place in the queue.</param>
    public async Task<T> RunAsync<T>(string address, string account, Func<T> work)
    {
        await WaitAsync(address, account);
        var start = Stopwatch.GetTimestamp();
        try
        {
            return await Task.Run(work);
        }
        finally
        {
            Release(address, account, Stopwatch.GetTimestamp() - start);
        }
    }

    private Task WaitAsync(string address, string account)
    {
        lock (_lock)
        {
            if (_freeCount > 0)
            {
                _freeCount--;
                return Task.CompletedTask;
            }

            TaskCompletionSource admitted = new(TaskCreationOptions.RunContinuationsAsynchronously);
            _waiting.Enqueue(admitted, address, account);
            return admitted.Task;
        }
    }

    private void Release(string address, string account, long ticks)
    {
        lock (_lock)
        {
            _waiting.Charge(ticks, address, account);
            if (_waiting.TryDequeue(out var next))
                next.SetResult();
            else
                _freeCount++;
        }
    }
}
