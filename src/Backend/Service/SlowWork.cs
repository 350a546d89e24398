namespace Backend;

/// <summary>Work that keeps a core busy for a while, on some of them: those who only want to play should not wait for
/// it. Nor does anybody wait for all that another place, or somebody else at theirs, wants to have done.</summary>
/// <param name="most">How much of it is done at once.</param>
internal sealed class SlowWork(int most)
{
    private readonly Lock _gate = new();
    private readonly PeopleTurns<TaskCompletionSource> _waiting = new();
    private int _free = most;

    /// <summary>How much more could begin now.</summary>
    public int Free => Volatile.Read(ref _free);

    /// <param name="who">Whom it is for, among those at the place.</param>
    public async Task<T> DoAsync<T>(string place, string who, Func<T> work)
    {
        await WaitAsync(place, who);
        try
        {
            return await Task.Run(work);
        }
        finally
        {
            GoOn();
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
            _waiting.Add(place, who, turn);
            return turn.Task;
        }
    }

    private void GoOn()
    {
        lock (_gate)
        {
            if (_waiting.TryTake(out var next))
                next.SetResult();
            else
                _free++;
        }
    }
}
