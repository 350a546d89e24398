using System.Diagnostics;

namespace Backend;

/// <summary>Changes that are committed in parts. Others are answered between any two of them, however many such changes
/// are under way.</summary>
internal sealed class LongWork(CloudCore cloud)
{
    private static readonly TimeSpan LongestPart = TimeSpan.FromMilliseconds(5);

    private readonly FairQueue<TaskCompletionSource> _waiting = new();
    private bool _isBusy;

    /// <param name="place">Each has its turn.</param>
    /// <param name="parts">Some of them are committed together.</param>
    public async Task<object?> CommitAsync(string place, IEnumerable<Action> parts)
    {
        using var next = parts.GetEnumerator();
        var isOwed = false;
        for (var isMore = true; isMore;)
        {
            await TakeTurn(place);
            var start = Stopwatch.GetTimestamp();
            try
            {
                isMore = cloud.Commit(MakeSome);
            }
            finally
            {
                _waiting.Charge(Stopwatch.GetTimestamp() - start, place);
                // First comes what has come meanwhile, and then what that writes.
                cloud.Do(() => cloud.Do(GoOn));
            }
        }

        return null;

        bool MakeSome()
        {
            var start = Stopwatch.GetTimestamp();
            while (next.MoveNext())
            {
                next.Current();
                if (Stopwatch.GetElapsedTime(start) <= LongestPart)
                    continue;
                cloud.Store.GoOnSoon();
                isOwed = true;
                return true;
            }

            // Nothing may be left to write.
            if (isOwed)
                cloud.Store.KeepAll();
            return false;
        }
    }

    private Task TakeTurn(string place)
    {
        if (!_isBusy)
        {
            _isBusy = true;
            return Task.CompletedTask;
        }

        TaskCompletionSource turn = new();
        _waiting.Enqueue(turn, place);
        return turn.Task;
    }

    private void GoOn()
    {
        if (_waiting.TryDequeue(out var next))
            next.SetResult();
        else
            _isBusy = false;
    }
}
