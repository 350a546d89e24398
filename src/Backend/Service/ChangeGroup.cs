using System.Data.Common;
using System.Diagnostics;

namespace Backend;

/// <summary>Changes that came together are committed together: a commit costs more than most of them.</summary>
internal sealed class ChangeGroup(CloudCore cloud)
{
    /// <summary>Others are answered between two groups.</summary>
    private static readonly TimeSpan Longest = TimeSpan.FromMilliseconds(10);

    /// <summary>What each caller wants, in order.</summary>
    private readonly Dictionary<Caller, Queue<Waiting>> _wanted = [];
    private readonly PeopleTurns<Caller> _waiting = new();

    /// <summary>Those whose turn has come, until they are committed.</summary>
    private readonly List<Waiting> _next = [];
    private bool _isComing;

    private bool IsEmpty => _next.Count == 0 && _waiting.IsEmpty;

    /// <summary>It is made after all that its caller has changed before. However much others want to change, there and
    /// elsewhere, each has their turn.</summary>
    public Task<object?> Add(Caller caller, Func<object?> change)
    {
        TaskCompletionSource<object?> answer = new();
        caller.Change(answer.Task);
        if (!_wanted.TryGetValue(caller, out var wanted))
        {
            _wanted[caller] = wanted = [];
            Wait(caller);
        }

        wanted.Enqueue(new(caller, () => caller.Take(change), answer));
        GoOn();
        return answer.Task;
    }

    /// <summary>For each change anew: whoever has just taken long comes after others.</summary>
    private void Wait(Caller caller) => _waiting.Add(caller.Address, caller.TurnAt(cloud.Now), caller);

    /// <summary>False if there are no more than so many.</summary>
    private bool HasNext(int count)
    {
        if (count < _next.Count)
            return true;
        if (!_waiting.TryTake(out var caller))
            return false;
        var wanted = _wanted[caller];
        _next.Add(wanted.Dequeue());
        if (wanted.Count > 0)
            Wait(caller);
        else
            _wanted.Remove(caller);
        return true;
    }

    private void GoOn()
    {
        if (_isComing || IsEmpty)
            return;
        _isComing = cloud.Do(() =>
        {
            _isComing = false;
            Commit();
            GoOn();
        });
        // What was asked last is still done when the cloud closes.
        while (!_isComing && !IsEmpty)
            Commit();
    }

    private void Commit()
    {
        if (!HasNext(0))
            return;
        List<object?> answers = [];
        try
        {
            Do(one => answers.Add(one.Change()));
        }
        catch (Exception) when (_next.Count > 1 && !cloud.Store.IsLost)
        {
            // One that is refused must not fail the others.
            CommitEach();
            return;
        }
        catch (Exception error)
        {
            Take(1)[0].Answer.SetException(error);
            return;
        }

        foreach (var (one, value) in Take(answers.Count).Zip(answers))
            one.Answer.SetResult(value);
    }

    /// <summary>Still together, but each takes back only itself. It takes a little longer.</summary>
    private void CommitEach()
    {
        List<Action> answers = [];
        HashSet<Caller> stopped = [];
        List<Waiting> later = [];
        try
        {
            Do(one =>
            {
                // A device comes again with all that have no answer, in order.
                if (stopped.Contains(one.Caller))
                {
                    later.Add(one);
                    return;
                }

                try
                {
                    var value = cloud.Store.WriteApart(one.Change);
                    answers.Add(() => one.Answer.SetResult(value));
                }
                catch (Exception error) when (error is not InvalidOperationException)
                {
                    if (error is LaterException or DbException)
                        stopped.Add(one.Caller);
                    answers.Add(() => one.Answer.SetException(error));
                }
            });
        }
        catch (Exception)
        {
            // The database has taken back all of them, as on a full disk.
            Take(Math.Max(1, answers.Count + later.Count)).ForEach(CommitAlone);
            return;
        }

        Take(answers.Count + later.Count);
        _next.InsertRange(0, later);
        answers.ForEach(static answer => answer());
    }

    /// <summary>In one commit, as many as others can wait for.</summary>
    private void Do(Action<Waiting> make)
    {
        var (start, made) = (Stopwatch.GetTimestamp(), 0);
        cloud.Commit(() =>
        {
            do
                make(_next[made++]);
            while (Stopwatch.GetElapsedTime(start) < Longest && HasNext(made));
            return true;
        });
    }

    private List<Waiting> Take(int count)
    {
        var taken = _next[..count];
        _next.RemoveRange(0, count);
        return taken;
    }

    private void CommitAlone(Waiting one)
    {
        try
        {
            one.Answer.SetResult(cloud.Commit(one.Change));
        }
        catch (Exception error)
        {
            one.Answer.SetException(error);
        }
    }

    private sealed record Waiting(Caller Caller, Func<object?> Change, TaskCompletionSource<object?> Answer);
}
