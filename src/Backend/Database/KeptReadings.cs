namespace Backend;

/// <summary>Reads what this device keeps of a server's tree, with what it has changed since. It belongs to the device's
/// thread, beside which years are read.</summary>
/// <param name="open">Writes that the server has not confirmed yet.</param>
internal sealed class KeptReadings(Cloud cloud, string tree, IReadOnlyList<IReadOnlyList<NodeWrite>> open)
{
    private readonly List<RestReading> _readings = [];

    /// <summary>Of a node that somebody will ask for soon.</summary>
    private (string[] Path, Task<string> Parts)? _ahead;

    /// <summary>This device writes something.</summary>
    public void Hear(IReadOnlyList<NodeWrite> writes)
    {
        _readings.RemoveAll(reading => !reading.Hear(writes));
        if (_ahead is { Path: var path } && writes.Any(write => NodePath.Touch(write.Path, path)))
            _ahead = null;
    }

    /// <summary>Whoever asks soon finds most of it done.</summary>
    public void ReadAhead(string[] path, IReadOnlyList<string>? later, Func<INodeReader>? newReader)
    {
        if (cloud.KeptNodes is not { } kept || !kept.Has(tree, path) || open.Count > 0)
            return;
        _readings.Add(kept.BeginReading(tree, QueryOf(path, later, newReader)));
        _readings[^1].IsAhead = true;
        if (newReader is null)
            _ahead = (path, kept.PartsOf(tree, path));
    }

    /// <summary>Takes over what the server has instead. True if that was anything, and none if all of it has to be
    /// read.</summary>
    public async Task<bool?> CatchUpAsync(string[] path)
    {
        if (cloud.KeptNodes is not { } kept || !kept.Has(tree, path))
            return null;
        var known = await PartsOfAsync(kept, path);
        object? differing;
        try
        {
            differing = await cloud.Ask(
                Offline.Waits, $"{tree}/compare", CallData.Of(("path", NodePath.Join(path)), ("known", known)));
        }
        catch (CloudException error) when (error.Code == CloudError.NotFound)
        {
            // A server that is older than this device.
            return null;
        }

        if (differing is null)
            return false;
        // What was read ahead is of no use any more.
        _readings.RemoveAll(static reading => reading.IsAhead);
        return differing is not string && kept.Take(tree, path, differing) ? true : null;
    }

    /// <summary>False if there is nothing, or if a reader would have to hear of changes.</summary>
    /// <param name="later">Paths of children that are left out.</param>
    public async Task<(bool IsRead, object? Value)> TryReadAsync(
        string[] path, IReadOnlyList<string>? later = null, Func<INodeReader>? newReader = null)
    {
        if (cloud.KeptNodes is not { } kept || !kept.Has(tree, path))
            return default;
        if (later is null && newReader is null)
            return (true, Tree.After(kept.Read(tree, path), path, open.SelectMany(static writes => writes)));
        var query = QueryOf(path, later, newReader);
        var reading = _readings.Find(begun => begun.IsAhead && begun.IsOf(query));
        if (reading is null)
        {
            reading = kept.BeginReading(tree, query);
            // Of no use any more once it would have to hear of something.
            reading.IsAhead = newReader is not null;
            if (!open.All(reading.Hear))
                return default;
            _readings.Add(reading);
        }

        reading.IsAhead = newReader is not null;
        try
        {
            var value = await reading.EndAsync(static () => { });
            return _readings.Contains(reading) ? (true, value) : default;
        }
        finally
        {
            _readings.Remove(reading);
        }
    }

    private async Task<string> PartsOfAsync(KeptNodes kept, string[] path)
    {
        if (_ahead is { } ahead && ahead.Path.AsSpan().SequenceEqual(path))
        {
            await Task.WhenAny(ahead.Parts);
            var isStillRight = _ahead == ahead;
            _ahead = null;
            if (isStillRight && ahead.Parts.IsCompletedSuccessfully)
                return ahead.Parts.Result;
        }

        return await kept.PartsOf(tree, path);
    }

    private static RestQuery QueryOf(string[] path, IReadOnlyList<string>? later, Func<INodeReader>? newReader) =>
        new(NodePath.Join(path), string.Join('\n', later ?? []), newReader);
}
