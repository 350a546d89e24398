using System.Diagnostics;

namespace Backend;

/// <summary>Changes that came together are committed together: a commit costs more than most of them.</summary>
internal sealed class ChangeGroup(CloudCore cloud)
{
    /// <summary>Others are answered between two groups.</summary>
    private static readonly TimeSpan Longest = TimeSpan.FromMilliseconds(20);

    private readonly List<Waiting> _waiting = [];
    private bool _isComing;

    /// <summary>It is made after all changes that are on their way already, or before its caller reads.</summary>
    public Task<object?> Add(Caller caller, Func<object?> change)
    {
        TaskCompletionSource<object?> answer = new();
        _waiting.Add(new(caller, change, answer));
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
        var (start, made) = (Stopwatch.GetTimestamp(), 0);
        List<object?> answers = [];
        Exception? failure = null;
        try
        {
            cloud.Commit(() =>
            {
                do
                    answers.Add(_waiting[made++].Change());
                while (made < _waiting.Count && Stopwatch.GetElapsedTime(start) < Longest);
                return true;
            });
        }
        catch (Exception error)
        {
            // Perhaps it had not even begun.
            (failure, made) = (error, Math.Max(made, 1));
        }

        var group = _waiting[..made];
        _waiting.RemoveRange(0, made);
        if (failure is null)
            foreach (var (one, value) in group.Zip(answers))
                one.Answer.SetResult(value);
        else if (made > 1 && !cloud.Store.IsLost)
            // One that is refused must not fail the others.
            group.ForEach(CommitAlone);
        else
            group.ForEach(one => one.Answer.SetException(failure));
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
