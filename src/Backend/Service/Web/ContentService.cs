using System.Collections.Concurrent;
using System.IO.Compression;
using System.Net;
using System.Net.Http.Headers;
using System.Security.Cryptography;

namespace Backend;

/// <summary>Serves the files below a folder over HTTP, with entity tags and gzip.</summary>
/// <param name="pathPrefix">The path on the host below which the files are.</param>
internal sealed class ContentService(string folder, string pathPrefix = "")
{
    private const int MaxTags = 100_000;

    private static readonly Dictionary<string, string> Types = new(StringComparer.OrdinalIgnoreCase)
    {
        [".json"] = "application/json", [".xml"] = "text/xml", [".txt"] = "text/plain", [".srt"] = "text/plain",
        [".png"] = "image/png", [".jpg"] = "image/jpeg", [".ogg"] = "audio/ogg", [".avi"] = "video/x-msvideo",
    };

    /// <summary>The entity tag of each file, with the time and length for which it holds.</summary>
    private readonly ConcurrentDictionary<string, (DateTime Time, long Length, string Tag)> _tags = [];

    public async Task<HttpResponseMessage> AnswerAsync(HttpRequestMessage request)
    {
        var isHead = request.Method == HttpMethod.Head;
        if (!isHead && request.Method != HttpMethod.Get)
            return WebResponses.Text("Only GET and HEAD.", HttpStatusCode.MethodNotAllowed);
        var path = Uri.UnescapeDataString(request.RequestUri?.AbsolutePath ?? "").TrimStart('/');
        if (!path.StartsWith(pathPrefix, StringComparison.Ordinal)
            || Find(path[pathPrefix.Length..]) is not { Exists: true } file)
        {
            return WebResponses.Text("Not found.", HttpStatusCode.NotFound);
        }

        var tag = await TagOfAsync(file);
        // Weak and strong forms of a tag are the same here.
        var isKnown = request.Headers.IfNoneMatch.Any(known => known.Tag == tag || known == EntityTagHeaderValue.Any);
        HttpResponseMessage response = new(isKnown ? HttpStatusCode.NotModified : HttpStatusCode.OK);
        response.Headers.ETag = new EntityTagHeaderValue(tag);
        if (isKnown)
            return response;

        var type = Types.GetValueOrDefault(file.Extension, "application/octet-stream");
        var isCompressed = !isHead && (type.StartsWith("text/") || type == "application/json") &&
            request.Headers.AcceptEncoding.Any(e => e.Value == "gzip");
        response.Content = isHead ? new ByteArrayContent([]) : new FileContent(Open(file), isCompressed);
        response.Content.Headers.ContentType = new MediaTypeHeaderValue(type);
        response.Content.Headers.LastModified = file.LastWriteTimeUtc;
        if (isCompressed)
            response.Content.Headers.ContentEncoding.Add("gzip");
        else
            response.Content.Headers.ContentLength = file.Length;
        return response;
    }

    private async Task<string> TagOfAsync(FileInfo file)
    {
        if (_tags.TryGetValue(file.FullName, out var entry)
            && (entry.Time, entry.Length) == (file.LastWriteTimeUtc, file.Length))
        {
            return entry.Tag;
        }
        // Where names ignore letter case, a stranger could add a tag for every spelling.
        if (_tags.Count == MaxTags)
            _tags.Clear();
        await using var content = Open(file);
        var tag = $"\"{Convert.ToHexStringLower(await SHA256.HashDataAsync(content))[..32]}\"";
        _tags[file.FullName] = (file.LastWriteTimeUtc, file.Length, tag);
        return tag;
    }

    private FileInfo? Find(string path) => SafePath.IsBelow(path) ? new(SafePath.GetPathBelow(folder, path)) : null;

    private static FileStream Open(FileInfo file) => new(file.FullName, new FileStreamOptions
    {
        Share = FileShare.ReadWrite | FileShare.Delete, Options = FileOptions.Asynchronous,
    });

    /// <summary>Reads and compresses a file while it is sent, so that it is never in memory as a whole. Then closes it,
    /// even if the answer isn't disposed.</summary>
    private sealed class FileContent(Stream file, bool isCompressed) : HttpContent
    {
        protected override async Task SerializeToStreamAsync(Stream stream, TransportContext? context)
        {
            await using var content = file;
            await using var compression =
                isCompressed ? new GZipStream(stream, CompressionLevel.Fastest, leaveOpen: true) : null;
            await content.CopyToAsync(compression ?? stream);
        }

        protected override bool TryComputeLength(out long length)
        {
            length = 0;
            return false;
        }

        protected override void Dispose(bool disposing)
        {
            file.Dispose();
            base.Dispose(disposing);
        }
    }
}
