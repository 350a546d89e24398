namespace Backend;

/// <summary>Reads what this device keeps of a server's tree, with what it has changed since. It belongs to the device's
/// thread, beside which years are read.</summary>
/// <param name="open">Writes that the server has not confirmed yet.</param>
internal sealed class KeptReadings(Cloud cloud, string tree, IReadOnlyList<IReadOnlyList<NodeWrite>> open)
{
    private readonly List<RestReading> _readings = [];

    /// <summary>Each page goes on where the last one ended.</summary>
    private readonly SemaphoreSlim _pages = new(1);

    /// <summary>This device writes something.</summary>
    public void Hear(IReadOnlyList<NodeWrite> writes) => _readings.RemoveAll(reading => !reading.Hear(writes));

    /// <summary>Whoever asks soon finds most of it done.</summary>
    public void ReadAhead(string[] path, IReadOnlyList<string>? later, Func<INodeReader>? newReader)
    {
        if (cloud.KeptNodes is not { } kept || !kept.Has(tree, path) || open.Count > 0)
            return;
        _readings.Add(kept.BeginReading(tree, QueryOf(path, later, newReader)));
        _readings[^1].IsAhead = true;
    }

    /// <summary>Takes over what is new on the server. True if this device didn't know all of it, and null if the whole
    /// node has to be read.</summary>
    public async Task<bool?> CatchUpAsync(string[] path)
    {
        await _pages.WaitAsync();
        try
        {
            return cloud.KeptNodes is { } kept ? await CatchUpAsync(kept, path) : null;
        }
        catch (CloudException error) when (error.Code == CloudError.NotFound)
        {
            // It is everybody's.
            return null;
        }
        finally
        {
            _pages.Release();
        }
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

    private async Task<bool?> CatchUpAsync(KeptNodes kept, string[] path)
    {
        var node = kept.Find(tree, path) ?? new(path);
        var forgotten = kept.Forgotten;
        var isOther = false;
        HashSet<string>? maps = null;
        while (true)
        {
            CallData page = new(await cloud.Ask(Offline.Waits, $"{tree}/changes", CallData.Of(
                ("path", NodePath.Join(node.Path)), ("history", node.History), ("revision", node.Revision),
                ("after", node.After))));
            if (page["isNew"] is not null)
                maps = [];
            node = new(node.Path, page.Text("history"), page.Number("revision"), page.Text("after"));
            // Whoever has signed out meanwhile leaves nothing here.
            if (kept.Forgotten != forgotten || kept.Take(tree, node, page, maps) is not { } areOther)
                return null;
            isOther |= areOther;
            if (isOther)
                // What was read ahead is of no use any more.
                _readings.RemoveAll(static reading => reading.IsAhead);
            if (page["isLast"] is not null)
                return isOther;
        }
    }

    private static RestQuery QueryOf(string[] path, IReadOnlyList<string>? later, Func<INodeReader>? newReader) =>
        new(NodePath.Join(path), string.Join('\n', later ?? []), newReader);
}
