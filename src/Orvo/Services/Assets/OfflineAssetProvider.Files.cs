/*
 * Stores downloads as files while they are being read, and finds them again by address.
 * WriteToCacheDuringRead wraps a stream so that reading it fills a temporary file. When the
 * wrapper is disposed, OnWriteComplete discards that file or posts FinalizeCacheWrite to the main
 * thread, which checks the size, moves the file into place, updates the index and starts eviction.
 * File errors on this way cost the copy, not the caller's content.
 */
using System.Diagnostics;
using System.Security.Cryptography;
using System.Text;
using Orvo.Core.Extensions;

namespace Orvo.Remoting.Storage;

/// The copies, each under the name of its address. A new one is made beside the folder and moved in when it is whole.
public sealed partial class OfflineAssetProvider
{
    private const int LongestName = 127;
    /// <summary>
    /// DeleteRemains finds abandoned files by this ending.
    /// </summary>
    private const string TemporaryEnding = ".$$$";

    private static string TemporaryFolder => Stage.Running.Host.Folders.Cache;

    /// <summary>
    /// Unlike string.GetHashCode, this gives the same result in each run of the app.
    /// </summary>
    private static string Digest(string text) => SHA1.HashData(Encoding.UTF8.GetBytes(text)).ToBase62String();

    /// <summary>
    /// The path is also the key in the index and in the stored entity tags, so a changed scheme
    /// would no longer find existing copies. A name of 127 characters is kept; one of 128 becomes
    /// its first 80, three underscores and a hash of the whole name, which tells apart addresses
    /// that begin alike.
    /// </summary>
    private string GetCacheFileName(string url)
    {
        var name = Sanitize(url);
        return Path.Combine(_cachePath, name.Length > LongestName ? $"{name[..80]}___{name.HashSHA1()}" : name);
    }

    /// <summary>
    /// Turns "a/b?c=1" into "a%2fb%3fc%3d1", so no separator can lead into another folder. A
    /// percent sign becomes "%25".
    /// </summary>
    private static string Sanitize(string url)
    {
        StringBuilder name = new(url.Length);
        foreach (var c in url)
            if (char.IsAsciiLetterOrDigit(c) || c is '-' or '_' or '.')
                name.Append(c);
            else
                name.Append($"%{(int)c:x}");
        return name.ToString();
    }

    /// The file may be replaced or deleted while it is read.
    private Stream StreamFromCache(string url) =>
        new FileStream(GetCacheFileName(url), FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete);

    /// <summary>
    /// A missing file counts as stale; one whose age is exactly the time to live does not.
    /// </summary>
    private bool IsStale(string path) =>
        !File.Exists(path) || DateTime.UtcNow - File.GetLastWriteTimeUtc(path) > _timeToLive;

    /// The system may have cleared all folders away.
    private string NewTemporaryFile()
    {
        Directory.CreateDirectory(_cachePath);
        // Inside the cache folder, ReadIndex would take an unfinished file for a copy. The random
        // name keeps simultaneous downloads of one address apart.
        return Path.Combine(Path.GetDirectoryName(_cachePath) ?? "", Guid.NewGuid() + TemporaryEnding);
    }

    private Stream WriteToCacheDuringRead(string url, Stream stream)
    {
        if (LengthOf(stream) is not { } length)
            return stream;
        // Read now, since the wrapper doesn't pass the tag on.
        var etag = (stream as NetworkResource.IETag)?.ETag;
        try
        {
            var temporary = NewTemporaryFile();
            return new CacheWriteThroughStream(
                stream, new FileStream(temporary, FileMode.CreateNew),
                error => OnWriteComplete(url, temporary, length, etag, error));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            CacheLog($"{url} can't be stored: {error.Message}");
            return stream;
        }
    }

    /// Without it nobody could tell whether a copy is whole.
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

        // The caller then returns the stream unwrapped, so it is read but not stored.
        return null;
    }

    /// On whichever thread has read the stream.
    private void OnWriteComplete(string url, string temporary, long length, string? etag, Exception? error)
    {
        if (error is null)
        {
            // The index is a plain dictionary, which can't take writes from several threads at
            // once.
            MainThread.Post(() => FinalizeCacheWrite(url, temporary, length, etag));
            return;
        }

        CacheLog($"{url} is not stored: {error.Message}");
        Discard(temporary);
    }

    private void FinalizeCacheWrite(string url, string temporary, long length, string? etag)
    {
        var path = GetCacheFileName(url);
        try
        {
            // Detects a reader that stopped early: with 400 of 1000 bytes read there was no error,
            // but the sizes differ.
            if (new FileInfo(temporary).Length == length)
            {
                File.Move(temporary, path, overwrite: true);
                // Follows the move, so a failed move leaves the earlier entry untouched.
                UpdateCacheEntry(path, length, etag);
                // Excludes the new copy from eviction, and isn't awaited.
                EvictIfNeeded(path).LogErrors();
                return;
            }
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            CacheLog($"{url} is not stored: {error.Message}");
        }

        Discard(temporary);
    }

    private static void Discard(string temporary)
    {
        // Errors end here because DeleteRemains calls this in a loop: one locked file would
        // otherwise keep PrepareCache from reading the index.
        try
        {
            File.Delete(temporary);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Assets] {error.Message}");
        }
    }

    /// <summary>
    /// Unless one of these symbols is defined, calls are left out together with their arguments,
    /// which therefore must have no side effects.
    /// </summary>
    [Conditional("ORVO_LOG_CACHE"), Conditional("ORVO_LOG_ALL"), Conditional("ORVO_LOG_DETAIL")]
    private void CacheLog(string message) => Log.Message($"[Assets] {_identifier} {message}");
}
