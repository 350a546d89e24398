namespace Orvo.Remoting.Storage;

/// A file on the device, and the entity tag that its server gave it.
internal sealed record CacheEntry(long Size, string? ETag);

/// What is known of the copies: sizes from the folder, entity tags from a file beside it.
public sealed partial class OfflineAssetProvider
{
    private const int EvictionPasses = 3;
    private static readonly TimeSpan ETagWindow = TimeSpan.FromSeconds(5);
    private static readonly TimeSpan LongestWrite = TimeSpan.FromDays(1);

    private readonly Dictionary<string, CacheEntry> _cacheFiles = [];
    private bool _eTagsDirty;

    /// Waits run as the frames do.
    private static TimeProvider Time => Stage.Running.Clock.Provider;

    /// Where nothing can be written, the provider goes on without copies.
    private void PrepareCache(bool deleteExpired)
    {
        try
        {
            Directory.CreateDirectory(_cachePath);
            DeleteRemains();
            ReadIndex(deleteExpired);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Assets] No copies are kept: {error.Message}");
        }
    }

    private void ReadIndex(bool deleteExpired)
    {
        var now = DateTime.UtcNow;
        var etags = _enableEtags ? ReadETags() : JsonNode.Missing;
        foreach (var path in Directory.GetFiles(_cachePath))
        {
            try
            {
                FileInfo file = new(path);
                if (deleteExpired && now - file.LastWriteTimeUtc >= _timeToLive)
                    file.Delete();
                else
                    _cacheFiles[path] = new(file.Length, etags.Has(path) ? etags[path].AsText : null);
            }
            catch (Exception error)
            {
                Log.Error($"While loading {path}: {error}");
            }
        }

        EvictIfNeeded(null).LogErrors();
    }

    /// What earlier processes began to write and did not finish.
    private static void DeleteRemains()
    {
        foreach (var path in Directory.GetFiles(TemporaryFolder, "*" + TemporaryEnding))
            if (DateTime.UtcNow - File.GetLastWriteTimeUtc(path) > LongestWrite)
                Discard(path);
    }

    /// A file that can't be read costs one download of everything, and not the provider.
    private JsonNode ReadETags()
    {
        try
        {
            return File.Exists(_cacheEtagFilePath)
                ? JsonNode.Parse(File.ReadAllBytes(_cacheEtagFilePath))
                : JsonNode.Missing;
        }
        catch (Exception error) when (error is FormatException or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Assets] {_cacheEtagFilePath} can't be read: {error.Message}");
            return JsonNode.Missing;
        }
    }

    private string? ETagOf(string path) => _cacheFiles.GetValueOrDefault(path)?.ETag;

    private void UpdateCacheEntry(string path, long size, string? etag)
    {
        _cacheFiles[path] = new(size, etag);
        if (_eTagsDirty || !_enableEtags || string.IsNullOrEmpty(etag))
            return;
        _eTagsDirty = true;
        WriteETagsSoon().LogErrors();
    }

    /// Once for all that is stored in the meantime.
    private async Task WriteETagsSoon()
    {
        await Task.Delay(ETagWindow, Time);
        _eTagsDirty = false;
        var folder = TemporaryFolder;
        var json = _cacheFiles.Select(f => KeyValuePair.Create(f.Key, f.Value.ETag ?? "")).ToJsonObject().ToJson();
        try
        {
            await Task.Run(() => DeviceFile.Write(folder, Path.GetFileName(_cacheEtagFilePath), json));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Assets] {_cacheEtagFilePath} can't be written: {error.Message}");
        }
    }

    /// Deletes what was not read for longest. A file that is in use may be free a little later.
    private async Task EvictIfNeeded(string? excludeFile)
    {
        if (_cacheSizeLimit <= 0)
            return;
        Pauses pauses = new(1);
        for (var pass = 0; pass < EvictionPasses && !Evict(excludeFile); pass++)
            await Task.Delay(pauses.Next(), Time);
    }

    /// False while there is still too much.
    private bool Evict(string? excludeFile)
    {
        var total = _cacheFiles.Values.Sum(f => f.Size);
        if (total <= _cacheSizeLimit)
            return true;
        foreach (var path in _cacheFiles.Keys.Where(p => p != excludeFile).OrderBy(File.GetLastAccessTimeUtc).ToList())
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

            total -= _cacheFiles[path].Size;
            _cacheFiles.Remove(path);
            if (total <= _cacheSizeLimit)
                return true;
        }

        return false;
    }
}
