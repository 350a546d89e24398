using System.Diagnostics;
using System.Security.Cryptography;
using System.Text;
using Orvo.Core.Extensions;

namespace Orvo.Remoting.Storage;

/// <summary>Caches downloaded files in a folder of the device, under names that are made from their URLs. A new file is
/// written next to the folder, and moved in when it is complete.</summary>
internal sealed class AssetCache
{
    /// <summary>The longest file name. Longer ones are cut, and end with a hash of the whole name.</summary>
    private const int MaxNameLength = 127;

    /// <summary>How many characters of a cut name stand before the hash.</summary>
    private const int CutNameLength = 80;

    private const string TemporaryEnding = ".$$$";

    /// <summary>Temporary files that are older than this were left by a process that has ended.</summary>
    private static readonly TimeSpan AbandonedFileAge = TimeSpan.FromDays(1);

    private readonly string _folderName;
    private readonly string _folder;
    private readonly long _sizeLimit;
    private readonly AssetCacheIndex _index;

    /// <param name="name">The name of the cache, from which that of its folder is made.</param>
    /// <param name="sizeLimit">The largest size of all files together, in bytes.</param>
    /// <param name="enableEtags">Whether the entity tags of the files are stored as well.</param>
    public AssetCache(string name, long sizeLimit, bool enableEtags)
    {
        _folderName = SHA1.HashData(Encoding.UTF8.GetBytes(name)).ToBase62String();
        _sizeLimit = sizeLimit;
        var parent = Stage.Running.Host.Folders.Cache;
        _folder = Path.Combine(parent, _folderName);
        _index = new(parent, _folderName + "_etags.json", sizeLimit, enableEtags);
    }

    /// <summary>Reads the existing cache, and deletes files that are older than the given age, if there is one. If the
    /// folder can't be written to, nothing is cached.</summary>
    public void PrepareCache(TimeSpan? maxAge)
    {
        try
        {
            Directory.CreateDirectory(_folder);
            DeleteUnfinished(Path.GetDirectoryName(_folder) ?? "");
            _index.Read(_folder, maxAge);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Assets] Nothing is cached in {_folder}: {error.Message}");
        }
    }

    public string? ETagOf(string url) => _index.ETagOf(PathOf(url));

    /// <summary>Removes a file from the index, after the system has deleted it from the folder.</summary>
    public void Remove(string url) => _index.Remove(PathOf(url));

    /// <summary>Opens a cached file. It can be replaced or deleted while it is read.</summary>
    public Stream StreamFromCache(string url) =>
        new FileStream(PathOf(url), FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);

    /// <summary>Whether the file is missing or older than this. A date that lies as far in the future, because the
    /// clock was wrong, counts as too old.</summary>
    public bool IsOlderThan(TimeSpan age, string url) => PathOf(url) is var path
        && (!File.Exists(path) || (DateTime.UtcNow - File.GetLastWriteTimeUtc(path)).Duration() > age);

    /// <summary>Resets the age of a file that is still valid.</summary>
    public void Renew(string url) => File.SetLastWriteTimeUtc(PathOf(url), DateTime.UtcNow);

    /// <summary>Writes a file to the cache. Can be called from any thread.</summary>
    public void WriteToCache(string url, byte[] bytes, string? etag)
    {
        if (bytes.Length > _sizeLimit)
            return;
        var temporaryPath = NewTemporaryFile();
        File.WriteAllBytes(temporaryPath, bytes);
        MainThread.Post(() => FinalizeCacheWrite(url, temporaryPath, bytes.Length, etag).LogErrors());
    }

    /// <summary>Returns a stream that also writes to the cache. The file is stored if it is read to its end.</summary>
    public Stream WriteToCacheDuringRead(string url, Stream stream)
    {
        if (LengthOf(stream) is not { } length)
            return stream;
        var etag = (stream as NetworkResource.IETag)?.ETag;
        try
        {
            var temporaryPath = NewTemporaryFile();
            return new CacheWriteThroughStream(
                stream,
                new FileStream(temporaryPath, FileMode.CreateNew, FileAccess.Write, FileShare.Read | FileShare.Delete),
                error => OnWriteComplete(url, temporaryPath, length, etag, error));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            CacheLog($"{url} can't be stored: {error.Message}");
            return stream;
        }
    }

    [Conditional("ORVO_LOG_CACHE"), Conditional("ORVO_LOG_ALL"), Conditional("ORVO_LOG_DETAIL")]
    public void CacheLog(string message) => Log.Message($"[Assets] {_folderName} {message}");

    /// <summary>Deletes files that earlier processes didn't finish.</summary>
    private static void DeleteUnfinished(string folder)
    {
        foreach (var path in Directory.GetFiles(folder, "*" + TemporaryEnding))
        {
            if (DateTime.UtcNow - File.GetLastWriteTimeUtc(path) > AbandonedFileAge)
                Discard(path);
        }
    }

    private string PathOf(string url) => Path.Combine(_folder, GetCacheFileName(url));

    private static string GetCacheFileName(string url)
    {
        var name = Sanitize(url);
        return name.Length > MaxNameLength ? $"{name[..CutNameLength]}___{name.HashSHA1()}" : name;
    }

    /// <summary>Encodes all characters that a file name might not allow.</summary>
    private static string Sanitize(string url)
    {
        StringBuilder name = new(url.Length);
        foreach (var c in url)
        {
            if (char.IsAsciiLetterOrDigit(c) || c is '-' or '_' or '.')
                name.Append(c);
            else
                name.Append($"%{(int)c:x}");
        }

        return name.ToString();
    }

    /// <summary>Returns a new temporary file. Creates the folder again if the system has deleted it.</summary>
    private string NewTemporaryFile()
    {
        Directory.CreateDirectory(_folder);
        return Path.Combine(Path.GetDirectoryName(_folder) ?? "", Guid.NewGuid() + TemporaryEnding);
    }

    /// <summary>Returns the stream's length, which is needed to check that a file is complete; null if it isn't
    /// known.</summary>
    private static long? LengthOf(Stream stream)
    {
        try
        {
            return stream.Length;
        }
        catch (NotSupportedException error)
        {
            Log.Warning($"Length retrieval not supported for the stream: {error}");
        }
        catch (Exception error)
        {
            Log.Warning($"An unexpected error occurred while retrieving the stream length: {error}");
        }

        return null;
    }

    /// <summary>Called on the thread that has read the stream.</summary>
    private void OnWriteComplete(string url, string temporaryPath, long length, string? etag, Exception? error)
    {
        if (error is null)
        {
            MainThread.Post(() => FinalizeCacheWrite(url, temporaryPath, length, etag).LogErrors());
            return;
        }

        CacheLog($"{url} is not stored: {error.Message}");
        Discard(temporaryPath);
    }

    /// <summary>Moves a downloaded file into the cache if it is complete, otherwise deletes it.</summary>
    private async Task FinalizeCacheWrite(string url, string temporaryPath, long length, string? etag)
    {
        var path = PathOf(url);
        try
        {
            if (new FileInfo(temporaryPath).Length == length)
            {
                await FileRetry.MoveAsync(temporaryPath, path);
                _index.UpdateCacheEntry(path, length, etag);
                return;
            }
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            CacheLog($"{url} is not stored: {error.Message}");
        }

        Discard(temporaryPath);
    }

    private static void Discard(string temporaryPath)
    {
        try
        {
            FileRetry.Delete(temporaryPath);
        }
        catch (DirectoryNotFoundException)
        {
            // Deleted together with its folder.
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Assets] {error.Message}");
        }
    }
}
