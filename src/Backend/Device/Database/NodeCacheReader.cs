namespace Backend;

/// <summary>Reads nodes from the copy of a server's tree on this device, applies the writes that the server hasn't
/// confirmed yet, and updates the copy from the server. Must be used on the device's thread; long reads run in the
/// background.</summary>
/// <param name="unconfirmedWrites">The writes that the server hasn't confirmed yet.</param>
internal sealed class NodeCacheReader(
    Cloud cloud, string tree, IReadOnlyList<IReadOnlyList<NodeWrite>> unconfirmedWrites)
{
    private readonly List<BackgroundRead> _backgroundReads = [];

    /// <summary>Held during an update, since each page continues from the last one.</summary>
    private readonly SemaphoreSlim _updateLock = new(1);

    /// <summary>Tells background reads about a write of this device.</summary>
    public void OnWrite(IReadOnlyList<NodeWrite> writes) =>
        _backgroundReads.RemoveAll(reading => !reading.OnWrite(writes));

    /// <summary>Begins a background read for a later <see cref="TryReadAsync"/> with the same arguments.</summary>
    public void ReadAhead(string[] path, IReadOnlyList<string>? excludedPaths, Func<INodeReader>? newReader)
    {
        if (cloud.NodeCache is not { } cache || !cache.Has(tree, path) || unconfirmedWrites.Count > 0)
            return;
        _backgroundReads.Add(cache.BeginReading(tree, QueryOf(path, excludedPaths, newReader)));
        _backgroundReads[^1].IsUnclaimed = true;
    }

    /// <summary>Updates the copy of a node from the server. Returns whether it has changed; null if there is no copy,
    /// so that the whole node has to be read.</summary>
    public async Task<bool?> UpdateAsync(string[] path)
    {
        await _updateLock.WaitAsync();
        try
        {
            return cloud.NodeCache is { } cache ? await UpdateAsync(cache, path) : null;
        }
        catch (CloudException error) when (error.Code == CloudError.NotFound)
        {
            // The server keeps no revisions of nodes that belong to everybody.
            return null;
        }
        finally
        {
            _updateLock.Release();
        }
    }

    /// <summary>Reads the copy of a node. Returns false if there is none, or if unconfirmed writes would have to be
    /// passed to a reader.</summary>
    /// <param name="excludedPaths">Paths of children that are left out.</param>
    public async Task<(bool IsRead, object? Value)> TryReadAsync(
        string[] path, IReadOnlyList<string>? excludedPaths = null, Func<INodeReader>? newReader = null)
    {
        if (cloud.NodeCache is not { } cache || !cache.Has(tree, path))
            return default;
        if (excludedPaths is null && newReader is null)
        {
            var stored = cache.Read(tree, path);
            return (true, Tree.Apply(stored, path, unconfirmedWrites.SelectMany(static writes => writes)));
        }

        var query = QueryOf(path, excludedPaths, newReader);
        var reading = _backgroundReads.Find(candidate => candidate.IsUnclaimed && candidate.Matches(query));
        if (reading is null)
        {
            reading = cache.BeginReading(tree, query);
            // With a reader, the read becomes useless at the first write.
            reading.IsUnclaimed = newReader is not null;
            if (!unconfirmedWrites.All(reading.OnWrite))
                return default;
            _backgroundReads.Add(reading);
        }

        reading.IsUnclaimed = newReader is not null;
        try
        {
            var value = await reading.GetResultAsync(static () => { });
            return _backgroundReads.Contains(reading) ? (true, value) : default;
        }
        finally
        {
            _backgroundReads.Remove(reading);
        }
    }

    private async Task<bool?> UpdateAsync(NodeCache cache, string[] path)
    {
        var node = cache.Find(tree, path) ?? new(path);
        var clearCount = cache.ClearCount;
        var hasChanged = false;
        HashSet<string>? maps = null;
        ChangePageReader pages = new(cloud, tree, node.Path);
        while (true)
        {
            var page = await pages.ReadNextAsync(node);
            if (page["isNew"] is not null)
                maps = [];
            node = new(node.Path, page.GetText("history"), page.GetNumber("revision"), page.GetText("after"));
            // If the user has signed out meanwhile, don't fill the copy again.
            if (cache.ClearCount != clearCount || cache.StorePage(tree, node, page, maps) is not { } hasPageChanged)
                return null;
            hasChanged |= hasPageChanged;
            // Background reads have begun with the old values.
            if (hasChanged)
                _backgroundReads.RemoveAll(static reading => reading.IsUnclaimed);
            if (page["isLast"] is not null)
                return hasChanged;
        }
    }

    private static BackgroundQuery QueryOf(
        string[] path, IReadOnlyList<string>? excludedPaths, Func<INodeReader>? newReader) =>
        new(NodePath.Join(path), string.Join('\n', excludedPaths ?? []), newReader);
}
