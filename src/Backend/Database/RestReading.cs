namespace Backend;

/// <summary>Reads a map without one of its nodes, on a connection and a thread of its own. It may begin before anybody
/// needs it: what is written meanwhile is heard.</summary>
internal sealed class RestReading(CloudFile cloud, string instance, string[] path, string without)
{
    private readonly string[] _leftOut = [.. path, .. NodePath.Split(without)];
    private readonly List<NodeWrite> _since = [];

    private readonly Task<object?> _reading = Task.Run(() =>
    {
        using var another = cloud.OpenAnother();
        return new NodeStore(another).ReadRest(instance, path, without);
    });

    public bool IsOf(string[] other, string rest) => other.AsSpan().SequenceEqual(path) && rest == without;

    /// <summary>What was read may have this already, and is the same with it.</summary>
    public void Hear(IReadOnlyList<NodeWrite> writes) => _since.AddRange(writes.Where(
        write => NodePath.Touch(write.Path, path) && !write.Path.AsSpan().StartsWith(_leftOut)));

    /// <param name="catchUp">Lets this hear all that was written so far.</param>
    public async Task<object?> EndAsync(Action catchUp)
    {
        var value = await _reading;
        catchUp();
        return Tree.After(value, path, _since);
    }
}
