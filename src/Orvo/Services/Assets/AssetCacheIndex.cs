namespace Orvo.Remoting.Storage;

/// <summary>A cached file, with the entity tag that its server gave it.</summary>
internal sealed record CacheEntry(long Size, string? ETag);

/// <summary>The index of the cache: sizes from the folder, entity tags from a file next to it.</summary>
internal sealed class AssetCacheIndex(string folder, string etagFile, long sizeLimit, bool hasEtags)
{
    private const int EvictionPasses = 3;

    /// <summary>The pause before the tags are written.</summary>
    private static readonly TimeSpan ETagWindow = TimeSpan.FromSeconds(5);

    private readonly Dictionary<string, CacheEntry> _entries = [];
    // Whether a write of the tags is pending.
    private bool _eTagsDirty;

    private string EtagPath => Path.Combine(folder, etagFile);

    /// <summary>The clock of the frames, so that tests can control waits.</summary>
    private static TimeProvider Time => Stage.Running.Clock.Provider;

    public string? ETagOf(string path) => _entries.GetValueOrDefault(path)?.ETag;

    public void Remove(string path) => _entries.Remove(path);

    /// <summary>Reads the index, and deletes files that are older than a given age.</summary>
    public void Read(string cacheFolder, TimeSpan? maxAge)
    {
        var now = DateTime.UtcNow;
        var etags = hasEtags ? ReadETags() : JsonNode.Missing;
        foreach (var path in Directory.GetFiles(cacheFolder))
        {
            try
            {
                FileInfo file = new(path);
                if (now - file.LastWriteTimeUtc >= maxAge)
                    file.Delete();
                else
                    _entries[path] = new(file.Length, etags.Has(path) ? etags[path].AsText : null);
            }
            catch (Exception error)
            {
                Log.Error($"While loading {path}: {error}");
            }
        }

        EvictIfNeeded(null).LogErrors();
    }

    public void UpdateCacheEntry(string path, long size, string? etag)
    {
        // The old tag has to go, or the server would take the new copy for the old one.
        var isTagged = !string.IsNullOrEmpty(etag) || !string.IsNullOrEmpty(ETagOf(path));
        _entries[path] = new(size, etag);
        EvictIfNeeded(path).LogErrors();
        if (_eTagsDirty || !hasEtags || !isTagged)
            return;
        _eTagsDirty = true;
        WriteETagsSoon().LogErrors();
    }

    /// <summary>Reads the entity tags. If the file is damaged, everything is downloaded once more.</summary>
    private JsonNode ReadETags()
    {
        try
        {
            return File.Exists(EtagPath) ? JsonNode.Parse(File.ReadAllBytes(EtagPath)) : JsonNode.Missing;
        }
        catch (Exception error) when (error is FormatException or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Assets] {EtagPath} can't be read: {error.Message}");
            return JsonNode.Missing;
        }
    }

    /// <summary>Writes the tags after a pause, once for all changes meanwhile.</summary>
    private async Task WriteETagsSoon()
    {
        await Task.Delay(ETagWindow, Time);
        _eTagsDirty = false;
        var json = _entries.Select(f => KeyValuePair.Create(f.Key, f.Value.ETag ?? "")).ToJsonObject().ToJson();
        await Task.Run(() => WriteETags(json));
    }

    /// <summary>Writes the tags. Logs errors itself, since no caller awaits this at the end of the program.</summary>
    private void WriteETags(string json)
    {
        try
        {
            DeviceFile.Write(folder, etagFile, json);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Assets] {EtagPath} can't be written: {error.Message}");
        }
    }

    /// <summary>Deletes the files that haven't been read for the longest time. Files that are in use are tried again a
    /// little later.</summary>
    private async Task EvictIfNeeded(string? excludeFile)
    {
        if (sizeLimit <= 0)
            return;
        Backoff pauses = new(1);
        for (var pass = 0; pass < EvictionPasses && !Evict(excludeFile); pass++)
            await Task.Delay(pauses.Next(), Time);
    }

    /// <summary>Deletes files. Returns false if the cache is still too large.</summary>
    private bool Evict(string? excludeFile)
    {
        var total = _entries.Values.Sum(f => f.Size);
        if (total <= sizeLimit)
            return true;
        foreach (var path in _entries.Keys.Where(p => p != excludeFile).OrderBy(File.GetLastAccessTimeUtc).ToList())
        {
            try
            {
                if (File.Exists(path))
                    File.Delete(path);
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                continue;
            }

            total -= _entries[path].Size;
            _entries.Remove(path);
            if (total <= sizeLimit)
                return true;
        }

        return false;
    }
}
