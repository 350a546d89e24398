using System.Data.Common;
using System.Diagnostics;

namespace Backend;

/// <summary>Changes that came together are committed together: a commit costs more than most of them.</summary>
internal sealed class ChangeGroup(CloudCore cloud)
{
    /// <summary>Others are answered between two groups.</summary>
    private static readonly TimeSpan Longest = TimeSpan.FromMilliseconds(20);

    private readonly List<Waiting> _waiting = [];
    private bool _isComing;

    /// <summary>It is made after all changes that are on their way already from the same place, or before its caller
    /// reads. However many these are, other places have their turn.</summary>
    public Task<object?> Add(Caller caller, Func<object?> change)
    {
        TaskCompletionSource<object?> answer = new();
        var before = _waiting.FindLast(w => w.Caller.Address == caller.Address)?.Round ?? 0;
        var round = 1 + Math.Max(before, _waiting.Count > 0 ? _waiting[0].Round - 1 : 0);
        var next = _waiting.FindIndex(w => w.Round > round);
        _waiting.Insert(next < 0 ? _waiting.Count : next, new(caller, round, () => caller.Take(change), answer));
        GoOn();
        return answer.Task;
    }

    /// <summary>Whoever writes and then reads finds what they have written.</summary>
    public void CommitAllOf(Caller caller)
    {
        while (_waiting.Exists(w => w.Caller == caller))
            Commit();
    }

    private void GoOn()
    {
        if (_isComing || _waiting.Count == 0)
            return;
        _isComing = cloud.Do(() =>
        {
            _isComing = false;
            Commit();
            GoOn();
        });
        // What was asked last is still done when the cloud closes.
        while (!_isComing && _waiting.Count > 0)
            Commit();
    }

    private void Commit()
    {
        if (_waiting.Count == 0)
            return;
        List<object?> answers = [];
        try
        {
            Do(one => answers.Add(one.Change()));
        }
        catch (Exception) when (_waiting.Count > 1 && !cloud.Store.IsLost)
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
        _waiting.InsertRange(0, later);
        answers.ForEach(static answer => answer());
    }

    /// <summary>In one commit, as many as others can wait for.</summary>
    private void Do(Action<Waiting> make)
    {
        var (start, made) = (Stopwatch.GetTimestamp(), 0);
        cloud.Commit(() =>
        {
            do
                make(_waiting[made++]);
            while (made < _waiting.Count && Stopwatch.GetElapsedTime(start) < Longest);
            return true;
        });
    }

    private List<Waiting> Take(int count)
    {
        var taken = _waiting[..count];
        _waiting.RemoveRange(0, count);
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

    private sealed record Waiting(
        Caller Caller, int Round, Func<object?> Change, TaskCompletionSource<object?> Answer);
}
