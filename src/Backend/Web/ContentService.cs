using System.Collections.Concurrent;
using System.IO.Compression;
using System.Net;
using System.Net.Http.Headers;
using System.Security.Cryptography;

namespace Backend;

/// Serves the files below a folder, and nothing outside it.
/// <param name="place">Where they are found on the host.</param>
internal sealed class ContentService(string folder, string place = "")
{
    private static readonly Dictionary<string, string> Types = new(StringComparer.OrdinalIgnoreCase)
    {
        [".json"] = "application/json", [".xml"] = "text/xml", [".txt"] = "text/plain", [".srt"] = "text/plain",
        [".png"] = "image/png", [".jpg"] = "image/jpeg", [".ogg"] = "audio/ogg", [".avi"] = "video/x-msvideo",
    };

    /// Tags by what tells whether a file is still the same.
    private readonly ConcurrentDictionary<(string Path, DateTime Time, long Length), string> _tags = [];

    public async Task<HttpResponseMessage> AnswerAsync(HttpRequestMessage request)
    {
        var isHead = request.Method == HttpMethod.Head;
        if (!isHead && request.Method != HttpMethod.Get)
            return WebAnswer.Text("Only GET and HEAD.", HttpStatusCode.MethodNotAllowed);
        var path = Uri.UnescapeDataString(request.RequestUri?.AbsolutePath ?? "").TrimStart('/');
        if (!path.StartsWith(place, StringComparison.Ordinal) || Find(path[place.Length..]) is not { Exists: true } file)
            return WebAnswer.Text("Not found.", HttpStatusCode.NotFound);

        var identity = (path, file.LastWriteTimeUtc, file.Length);
        byte[]? bytes = null;
        if (!_tags.TryGetValue(identity, out var tag))
        {
            bytes = await File.ReadAllBytesAsync(file.FullName);
            _tags[identity] = tag = $"\"{Convert.ToHexStringLower(SHA256.HashData(bytes))[..32]}\"";
        }

        // Weak and strong forms of a tag name the same file here.
        var isKnown = request.Headers.IfNoneMatch.Any(known => known.Tag == tag || known == EntityTagHeaderValue.Any);
        HttpResponseMessage response = new(isKnown ? HttpStatusCode.NotModified : HttpStatusCode.OK);
        response.Headers.ETag = new EntityTagHeaderValue(tag);
        if (isKnown)
            return response;

        var type = Types.GetValueOrDefault(file.Extension, "application/octet-stream");
        var isPacked = !isHead && (type.StartsWith("text/") || type == "application/json") &&
            request.Headers.AcceptEncoding.Any(e => e.Value == "gzip");
        if (!isHead)
            bytes ??= await File.ReadAllBytesAsync(file.FullName);
        response.Content = new ByteArrayContent(isPacked ? Pack(bytes ?? []) : bytes ?? []);
        response.Content.Headers.ContentType = new MediaTypeHeaderValue(type);
        response.Content.Headers.LastModified = file.LastWriteTimeUtc;
        if (isHead)
            response.Content.Headers.ContentLength = file.Length;
        if (isPacked)
            response.Content.Headers.ContentEncoding.Add("gzip");
        return response;
    }

    private FileInfo? Find(string path) => SafePath.IsBelow(path) ? new(SafePath.Below(folder, path)) : null;

    private static byte[] Pack(byte[] bytes)
    {
        using MemoryStream packed = new();
        using (GZipStream packing = new(packed, CompressionLevel.Fastest))
            packing.Write(bytes);
        return packed.ToArray();
    }
}
