namespace Backend;

/// <summary>Changes that came together are committed together: a commit costs more than most of them.</summary>
internal sealed class ChangeGroup(CloudCore cloud)
{
    private readonly List<(Func<object?> Change, TaskCompletionSource<object?> Answer)> _waiting = [];

    /// <summary>It is made after all changes that are on their way already, or before anybody reads.</summary>
    public Task<object?> Add(Func<object?> change)
    {
        TaskCompletionSource<object?> answer = new();
        _waiting.Add((change, answer));
        // What was asked last is still done when the cloud closes.
        if (_waiting.Count == 1 && !cloud.Do(Commit))
            Commit();
        return answer.Task;
    }

    public void Commit()
    {
        if (_waiting.Count == 0)
            return;
        var group = _waiting.ToList();
        _waiting.Clear();
        try
        {
            var answers = cloud.Commit(() => group.ConvertAll(static g => g.Change()));
            foreach (var ((_, answer), value) in group.Zip(answers))
                answer.SetResult(value);
        }
        catch (Exception) when (group.Count > 1 && !cloud.Store.IsLost)
        {
            // One that is refused must not fail the others.
            foreach (var (change, answer) in group)
                CommitAlone(change, answer);
        }
        catch (Exception error)
        {
            foreach (var (_, answer) in group)
                answer.SetException(error);
        }
    }

    private void CommitAlone(Func<object?> change, TaskCompletionSource<object?> answer)
    {
        try
        {
            answer.SetResult(cloud.Commit(change));
        }
        catch (Exception error)
        {
            answer.SetException(error);
        }
    }
}
