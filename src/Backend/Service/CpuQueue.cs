using System.Diagnostics;

namespace Backend;

/// <summary>Runs processor-intensive work, such as hashing passwords, on a limited number of cores. Further work waits
/// in a fair queue of network addresses and accounts.</summary>
/// <param name="most">How many works run at the same time.</param>
internal sealed class CpuQueue(int most)
{
    private readonly Lock _lock = new();
    private readonly FairQueue<TaskCompletionSource> _waiting = new();
    private int _free = most;

    /// <summary>How many more could begin now.</summary>
    public int Free => Volatile.Read(ref _free);

    /// <param name="who">The user at the network address; empty for all together.</param>
    public async Task<T> RunAsync<T>(string place, string who, Func<T> work)
    {
        await WaitAsync(place, who);
        var start = Stopwatch.GetTimestamp();
        try
        {
            return await Task.Run(work);
        }
        finally
        {
            Release(place, who, Stopwatch.GetTimestamp() - start);
        }
    }

    private Task WaitAsync(string place, string who)
    {
        lock (_lock)
        {
            if (_free > 0)
            {
                _free--;
                return Task.CompletedTask;
            }

            TaskCompletionSource turn = new(TaskCreationOptions.RunContinuationsAsynchronously);
            _waiting.Enqueue(turn, place, who);
            return turn.Task;
        }
    }

    private void Release(string place, string who, long ticks)
    {
        lock (_lock)
        {
            _waiting.Charge(ticks, place, who);
            if (_waiting.TryDequeue(out var next))
                next.SetResult();
            else
                _free++;
        }
    }
}
