using System.Collections.Concurrent;
using System.IO.Compression;
using System.Net;
using System.Net.Http.Headers;
using System.Security.Cryptography;

namespace Backend;

/// <summary>Serves the files below a folder, and nothing outside it.</summary>
/// <param name="place">Where they are found on the host.</param>
internal sealed class ContentService(string folder, string place = "")
{
    private const int MostTags = 100_000;

    private static readonly Dictionary<string, string> Types = new(StringComparer.OrdinalIgnoreCase)
    {
        [".json"] = "application/json", [".xml"] = "text/xml", [".txt"] = "text/plain", [".srt"] = "text/plain",
        [".png"] = "image/png", [".jpg"] = "image/jpeg", [".ogg"] = "audio/ogg", [".avi"] = "video/x-msvideo",
    };

    /// <summary>Of each file, with what tells whether it is still the same.</summary>
    private readonly ConcurrentDictionary<string, (DateTime Time, long Length, string Tag)> _tags = [];

    public async Task<HttpResponseMessage> AnswerAsync(HttpRequestMessage request)
    {
        var isHead = request.Method == HttpMethod.Head;
        if (!isHead && request.Method != HttpMethod.Get)
            return WebAnswer.Text("Only GET and HEAD.", HttpStatusCode.MethodNotAllowed);
        var path = Uri.UnescapeDataString(request.RequestUri?.AbsolutePath ?? "").TrimStart('/');
        if (!path.StartsWith(place, StringComparison.Ordinal)
            || Find(path[place.Length..]) is not { Exists: true } file)
            return WebAnswer.Text("Not found.", HttpStatusCode.NotFound);

        var tag = await TagOfAsync(file);
        // Weak and strong forms of a tag name the same file here.
        var isKnown = request.Headers.IfNoneMatch.Any(known => known.Tag == tag || known == EntityTagHeaderValue.Any);
        HttpResponseMessage response = new(isKnown ? HttpStatusCode.NotModified : HttpStatusCode.OK);
        response.Headers.ETag = new EntityTagHeaderValue(tag);
        if (isKnown)
            return response;

        var type = Types.GetValueOrDefault(file.Extension, "application/octet-stream");
        var isPacked = !isHead && (type.StartsWith("text/") || type == "application/json") &&
            request.Headers.AcceptEncoding.Any(e => e.Value == "gzip");
        response.Content = isHead ? new ByteArrayContent([]) : new FileContent(Open(file), isPacked);
        response.Content.Headers.ContentType = new MediaTypeHeaderValue(type);
        response.Content.Headers.LastModified = file.LastWriteTimeUtc;
        if (isPacked)
            response.Content.Headers.ContentEncoding.Add("gzip");
        else
            response.Content.Headers.ContentLength = file.Length;
        return response;
    }

    private async Task<string> TagOfAsync(FileInfo file)
    {
        if (_tags.TryGetValue(file.FullName, out var known)
            && (known.Time, known.Length) == (file.LastWriteTimeUtc, file.Length))
            return known.Tag;
        // Some systems know a file by every spelling of its name.
        if (_tags.Count == MostTags)
            _tags.Clear();
        await using var whole = Open(file);
        var tag = $"\"{Convert.ToHexStringLower(await SHA256.HashDataAsync(whole))[..32]}\"";
        _tags[file.FullName] = (file.LastWriteTimeUtc, file.Length, tag);
        return tag;
    }

    private FileInfo? Find(string path) => SafePath.IsBelow(path) ? new(SafePath.Below(folder, path)) : null;

    private static FileStream Open(FileInfo file) => new(file.FullName, new FileStreamOptions
    {
        Share = FileShare.ReadWrite | FileShare.Delete, Options = FileOptions.Asynchronous,
    });

    /// <summary>Read and packed while it goes out, so that nothing is ever whole in memory. The file is closed right
    /// after that, also where nobody disposes of the answer.</summary>
    private sealed class FileContent(Stream file, bool isPacked) : HttpContent
    {
        protected override async Task SerializeToStreamAsync(Stream stream, TransportContext? context)
        {
            await using var whole = file;
            await using var packing =
                isPacked ? new GZipStream(stream, CompressionLevel.Fastest, leaveOpen: true) : null;
            await whole.CopyToAsync(packing ?? stream);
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
