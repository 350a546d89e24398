namespace Orvo.Remoting.Storage;

/// <summary>A cached file: its size in bytes, and the entity tag that its server gave it.</summary>
internal sealed record CacheEntry(long Size, string? ETag)
{
    /// <summary>Whether a power cut could still undo the content.</summary>
    public bool NeedsFlush { get; set; }
}

/// <summary>Knows the files of a cache by their paths, and deletes the least recently used ones if the cache becomes
/// too large. The entity tags are stored in a file next to the cache's folder.</summary>
internal sealed class AssetCacheIndex(string etagFolder, string etagFile, long sizeLimit, bool hasETags)
{
    private const int EvictionPasses = 3;

    /// <summary>The pause before the tags are written.</summary>
    private static readonly TimeSpan ETagWriteDelay = TimeSpan.FromSeconds(5);

    private readonly Dictionary<string, CacheEntry> _entries = [];
    private bool _isETagWritePending;

    private string ETagPath => Path.Combine(etagFolder, etagFile);

    /// <summary>The time of the frame clock, so that tests can control waits.</summary>
    private static TimeProvider Time => Stage.Running.Clock.Provider;

    public string? ETagOf(string path) => _entries.GetValueOrDefault(path)?.ETag;

    public void Remove(string path) => _entries.Remove(path);

    /// <summary>Reads the index, and deletes files that are older than a given age.</summary>
    public void Read(string cacheFolder, TimeSpan? maxAge)
    {
        var now = DateTime.UtcNow;
        var etags = hasETags ? ReadETags() : JsonNode.Missing;
        foreach (var path in Directory.GetFiles(cacheFolder))
        {
            try
            {
                FileInfo file = new(path);
                if (now - file.LastWriteTimeUtc >= maxAge)
                    FileRetry.Delete(path);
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
        // The old tag has to be replaced as well, or the server would take the new copy for the old one.
        var isTagged = !string.IsNullOrEmpty(etag) || !string.IsNullOrEmpty(ETagOf(path));
        _entries[path] = new(size, etag) { NeedsFlush = true };
        EvictIfNeeded(path).LogErrors();
        if (_isETagWritePending || !hasETags || !isTagged)
            return;
        _isETagWritePending = true;
        WriteETagsSoon().LogErrors();
    }

    /// <summary>Reads the entity tags. If the file is damaged, everything is downloaded once more.</summary>
    private JsonNode ReadETags()
    {
        try
        {
            return File.Exists(ETagPath) ? JsonNode.Parse(File.ReadAllBytes(ETagPath)) : JsonNode.Missing;
        }
        catch (Exception error) when (error is FormatException or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Assets] {ETagPath} can't be read: {error.Message}");
            return JsonNode.Missing;
        }
    }

    /// <summary>Writes the tags after a pause, together with all changes that are made meanwhile.</summary>
    private async Task WriteETagsSoon()
    {
        await Task.Delay(ETagWriteDelay, Time);
        _isETagWritePending = false;
        var entries = _entries.ToList();
        await Task.Run(() => WriteETags(entries));
    }

    /// <summary>Writes the tags. Logs errors itself, since no caller awaits this at the end of the program.</summary>
    private void WriteETags(List<KeyValuePair<string, CacheEntry>> entries)
    {
        try
        {
            var etags = entries.Where(static f => TryFlush(f.Key, f.Value))
                .Select(static f => KeyValuePair.Create(f.Key, f.Value.ETag ?? ""));
            DeviceFile.Write(etagFolder, etagFile, etags.ToJsonObject().ToJson());
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Assets] {ETagPath} can't be written: {error.Message}");
        }
    }

    /// <summary>Flushes a new file, so that its tag can be written. After a power cut, the file could otherwise be
    /// empty, and the server would call it valid.</summary>
    private static bool TryFlush(string path, CacheEntry entry)
    {
        if (!entry.NeedsFlush)
            return true;
        try
        {
            using var file = File.OpenHandle(
                path, access: FileAccess.ReadWrite, share: FileShare.ReadWrite | FileShare.Delete);
            RandomAccess.FlushToDisk(file);
            entry.NeedsFlush = false;
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // Deleted or in use. Without a tag, it is downloaded again.
            return false;
        }
    }

    /// <summary>If the cache is too large, deletes the files that haven't been read for the longest time, but never the
    /// excluded one, which was just written. Files that are in use are tried again a little later.</summary>
    private async Task EvictIfNeeded(string? excludeFile)
    {
        if (sizeLimit <= 0)
            return;
        Backoff backoff = new(1);
        for (var pass = 0; pass < EvictionPasses && !Evict(excludeFile); pass++)
            await Task.Delay(backoff.NextPause(), Time);
    }

    /// <summary>Deletes files until the cache is small enough. Returns false if it is still too large, because files
    /// are in use.</summary>
    private bool Evict(string? excludeFile)
    {
        var totalSize = _entries.Values.Sum(f => f.Size);
        if (totalSize <= sizeLimit)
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

            totalSize -= _entries[path].Size;
            _entries.Remove(path);
            if (totalSize <= sizeLimit)
                return true;
        }

        return false;
    }
}
