namespace Backend;

/// <summary>Reads what this device keeps of a server's tree, with what it has changed since. It belongs to the device's
/// thread, beside which years are read.</summary>
/// <param name="open">Writes that the server has not confirmed yet.</param>
internal sealed class KeptReadings(Cloud cloud, string tree, IReadOnlyList<IReadOnlyList<NodeWrite>> open)
{
    private readonly List<RestReading> _readings = [];

    /// <summary>This device writes something.</summary>
    public void Hear(IReadOnlyList<NodeWrite> writes) => _readings.RemoveAll(reading => !reading.Hear(writes));

    /// <summary>False if there is nothing, or if a reader would have to hear of changes.</summary>
    /// <param name="later">Paths of children that are left out.</param>
    public async Task<(bool IsRead, object? Value)> TryReadAsync(
        string[] path, IReadOnlyList<string>? later = null, Func<INodeReader>? newReader = null)
    {
        if (cloud.KeptNodes is not { } kept || !kept.Has(tree, path))
            return default;
        if (later is null && newReader is null)
            return (true, open.Aggregate(kept.Read(tree, path), (value, writes) => Tree.After(value, path, writes)));
        var reading = kept.BeginReading(tree, new(NodePath.Join(path), string.Join('\n', later ?? []), newReader));
        // Of no use any more once it would have to hear of something.
        reading.IsAhead = newReader is not null;
        if (!open.All(reading.Hear))
            return default;
        _readings.Add(reading);
        var value = await reading.EndAsync(static () => { });
        return _readings.Remove(reading) ? (true, value) : default;
    }
}
