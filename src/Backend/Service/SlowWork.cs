using System.Diagnostics;

namespace Backend;

/// <summary>Work that keeps a core busy for a while, on some of them: those who only want to play should not wait for
/// it. Nor does anybody wait for all that another place, or somebody else at theirs, wants to have done.</summary>
/// <param name="most">How much of it is done at once.</param>
internal sealed class SlowWork(int most)
{
    private readonly Lock _gate = new();
    private readonly FairQueue<TaskCompletionSource> _waiting = new();
    private int _free = most;

    /// <summary>How much more could begin now.</summary>
    public int Free => Volatile.Read(ref _free);

    /// <param name="who">Whom it is for, among those at the place.</param>
    public async Task<T> DoAsync<T>(string place, string who, Func<T> work)
    {
        await WaitAsync(place, who);
        var start = Stopwatch.GetTimestamp();
        try
        {
            return await Task.Run(work);
        }
        finally
        {
            GoOn(place, who, Stopwatch.GetTimestamp() - start);
        }
    }

    private Task WaitAsync(string place, string who)
    {
        lock (_gate)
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

    private void GoOn(string place, string who, long ticks)
    {
        lock (_gate)
        {
            _waiting.Charge(ticks, place, who);
            if (_waiting.TryDequeue(out var next))
                next.SetResult();
            else
                _free++;
        }
    }
}
