namespace Backend;

/// <summary>Reads this device's copy of a server's tree together with the device's unconfirmed writes, and updates the
/// copy from the server. Belongs to the device's thread; long reads run in the background.</summary>
/// <param name="open">The writes without an answer.</param>
internal sealed class NodeCacheReader(
    Cloud cloud, string tree, IReadOnlyList<IReadOnlyList<NodeWrite>> open)
{
    private readonly List<BackgroundRead> _readings = [];

    /// <summary>Only one update at a time, since each page continues from the last one.</summary>
    private readonly SemaphoreSlim _pages = new(1);

    /// <summary>Tells background reads about a write of this device.</summary>
    public void OnWrite(IReadOnlyList<NodeWrite> writes) =>
        _readings.RemoveAll(reading => !reading.OnWrite(writes));

    /// <summary>Begins a background read for a later <see cref="TryReadAsync"/> with the same arguments.</summary>
    public void ReadAhead(string[] path, IReadOnlyList<string>? later, Func<INodeReader>? newReader)
    {
        if (cloud.NodeCache is not { } kept || !kept.Has(tree, path) || open.Count > 0)
            return;
        _readings.Add(kept.BeginReading(tree, QueryOf(path, later, newReader)));
        _readings[^1].IsAhead = true;
    }

    /// <summary>Updates the copy of a node from the server. Returns whether it has changed; null if there is no copy,
    /// so that the whole node has to be read.</summary>
    public async Task<bool?> CatchUpAsync(string[] path)
    {
        await _pages.WaitAsync();
        try
        {
            return cloud.NodeCache is { } kept ? await CatchUpAsync(kept, path) : null;
        }
        catch (CloudException error) when (error.Code == CloudError.NotFound)
        {
            // The server keeps no revisions of nodes that belong to everybody.
            return null;
        }
        finally
        {
            _pages.Release();
        }
    }

    /// <summary>Reads the copy of a node. Returns false if there is none, or if unconfirmed writes would have to be
    /// passed to a reader.</summary>
    /// <param name="later">Paths of children that are left out.</param>
    public async Task<(bool IsRead, object? Value)> TryReadAsync(
        string[] path, IReadOnlyList<string>? later = null, Func<INodeReader>? newReader = null)
    {
        if (cloud.NodeCache is not { } kept || !kept.Has(tree, path))
            return default;
        if (later is null && newReader is null)
        {
            var stored = kept.Read(tree, path);
            return (true, Tree.Apply(stored, path, open.SelectMany(static writes => writes)));
        }

        var query = QueryOf(path, later, newReader);
        var reading = _readings.Find(begun => begun.IsAhead && begun.IsOf(query));
        if (reading is null)
        {
            reading = kept.BeginReading(tree, query);
            // With a reader, the read becomes useless at the first write.
            reading.IsAhead = newReader is not null;
            if (!open.All(reading.OnWrite))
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

    private async Task<bool?> CatchUpAsync(NodeCache kept, string[] path)
    {
        var node = kept.Find(tree, path) ?? new(path);
        var forgotten = kept.ClearCount;
        var isOther = false;
        HashSet<string>? maps = null;
        while (true)
        {
            CallData page = new(await cloud.Ask(Offline.Wait, $"{tree}/changes", CallData.Of(
                ("path", NodePath.Join(node.Path)), ("history", node.History), ("revision", node.Revision),
                ("after", node.After))));
            if (page["isNew"] is not null)
                maps = [];
            node = new(node.Path, page.Text("history"), page.Number("revision"), page.Text("after"));
            // If the user has signed out meanwhile, don't fill the copy again.
            if (kept.ClearCount != forgotten || kept.StorePage(tree, node, page, maps) is not { } areOther)
                return null;
            isOther |= areOther;
            if (isOther)
                // Background reads have begun with the old values.
                _readings.RemoveAll(static reading => reading.IsAhead);
            if (page["isLast"] is not null)
                return isOther;
        }
    }

    private static BackgroundQuery QueryOf(
        string[] path, IReadOnlyList<string>? later, Func<INodeReader>? newReader) =>
        new(NodePath.Join(path), string.Join('\n', later ?? []), newReader);
}
