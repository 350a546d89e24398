namespace Backend;

/// <summary>Work that keeps a core busy for a while, on half of them: those who only want to play should not wait for
/// it. Nor does anybody wait for all that another place wants to have done.</summary>
internal sealed class SlowWork
{
    private readonly Lock _gate = new();
    private readonly Turns<TaskCompletionSource> _waiting = new();
    private int _free = Math.Max(1, Environment.ProcessorCount / 2);

    public async Task<T> DoAsync<T>(string place, Func<T> work)
    {
        await WaitAsync(place);
        try
        {
            return await Task.Run(work);
        }
        finally
        {
            GoOn();
        }
    }

    private Task WaitAsync(string place)
    {
        lock (_gate)
        {
            if (_free > 0)
            {
                _free--;
                return Task.CompletedTask;
            }

            TaskCompletionSource turn = new(TaskCreationOptions.RunContinuationsAsynchronously);
            _waiting.Add(place, turn);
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
