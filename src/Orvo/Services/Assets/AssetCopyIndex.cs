namespace Orvo.Remoting.Storage;

/// <summary>A file on the device, and the entity tag that its server gave it.</summary>
internal sealed record CacheEntry(long Size, string? ETag);

/// <summary>What is known of the copies: sizes from the folder, entity tags from a file beside it.</summary>
internal sealed class AssetCopyIndex(string folder, string etagFile, long sizeLimit, bool hasEtags)
{
    private const int EvictionPasses = 3;
    private static readonly TimeSpan ETagWindow = TimeSpan.FromSeconds(5);

    private readonly Dictionary<string, CacheEntry> _copies = [];
    private bool _eTagsDirty;

    private string EtagPath => Path.Combine(folder, etagFile);

    /// <summary>Waits run as the frames do.</summary>
    private static TimeProvider Time => Stage.Running.Clock.Provider;

    public string? ETagOf(string path) => _copies.GetValueOrDefault(path)?.ETag;

    public void Remove(string path) => _copies.Remove(path);

    /// <summary>Copies beyond this age go.</summary>
    public void Read(string copies, TimeSpan? oldest)
    {
        var now = DateTime.UtcNow;
        var etags = hasEtags ? ReadETags() : JsonNode.Missing;
        foreach (var path in Directory.GetFiles(copies))
        {
            try
            {
                FileInfo file = new(path);
                if (now - file.LastWriteTimeUtc >= oldest)
                    file.Delete();
                else
                    _copies[path] = new(file.Length, etags.Has(path) ? etags[path].AsText : null);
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
        // The tag of the copy before must go: a server that knows it would take this one for the same.
        var isTagged = !string.IsNullOrEmpty(etag) || !string.IsNullOrEmpty(ETagOf(path));
        _copies[path] = new(size, etag);
        EvictIfNeeded(path).LogErrors();
        if (_eTagsDirty || !hasEtags || !isTagged)
            return;
        _eTagsDirty = true;
        WriteETagsSoon().LogErrors();
    }

    /// <summary>A file that can't be read costs one download of everything, and not the provider.</summary>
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

    /// <summary>Once for all that is stored in the meantime.</summary>
    private async Task WriteETagsSoon()
    {
        await Task.Delay(ETagWindow, Time);
        _eTagsDirty = false;
        var json = _copies.Select(f => KeyValuePair.Create(f.Key, f.Value.ETag ?? "")).ToJsonObject().ToJson();
        await Task.Run(() => WriteETags(json));
    }

    /// <summary>Tells of a failure itself: once the program is ending, nobody comes back to hear of it.</summary>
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

    /// <summary>Deletes what was not read for longest. A file that is in use may be free a little later.</summary>
    private async Task EvictIfNeeded(string? excludeFile)
    {
        if (sizeLimit <= 0)
            return;
        Backoff pauses = new(1);
        for (var pass = 0; pass < EvictionPasses && !Evict(excludeFile); pass++)
            await Task.Delay(pauses.Next(), Time);
    }

    /// <summary>False while there is still too much.</summary>
    private bool Evict(string? excludeFile)
    {
        var total = _copies.Values.Sum(f => f.Size);
        if (total <= sizeLimit)
            return true;
        foreach (var path in _copies.Keys.Where(p => p != excludeFile).OrderBy(File.GetLastAccessTimeUtc).ToList())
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

            total -= _copies[path].Size;
            _copies.Remove(path);
            if (total <= sizeLimit)
                return true;
        }

        return false;
    }
}
