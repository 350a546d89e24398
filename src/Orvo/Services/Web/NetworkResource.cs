using System.Net.Http.Headers;
using System.Text;
using Modules.Init;
using Orvo.Core.Extensions.Promise;

namespace Orvo.Remoting;

using Orvo.Core;

/// <summary>Loads content by its URL: from the web, a file, packaged content, the remote configuration, or a data URL.
/// Requested and finished downloads are counted for the splash screen.</summary>
public static partial class NetworkResource
{
    private const string HttpsScheme = "https://";
    private const string HttpScheme = "http://";
    private const string FileScheme = "file://";
    private const string StreamingAssetsScheme = "streamingassets://";
    private const string RemoteConfigScheme = "rcfg://";
    private const string DataScheme = "data:";

    /// <summary>The time limit of requests, after which they can be retried.</summary>
    private static readonly TimeSpan RequestTimeout = TimeSpan.FromSeconds(30);

    /// <summary>The time within which a server has to begin its answer.</summary>
    private static readonly TimeSpan ResponseTimeout = TimeSpan.FromSeconds(8);

    private static State Current => Stage.GetState<State>();

    /// <summary>A stream that knows the entity tag of its content.</summary>
    public interface IETag
    {
        string ETag { get; }
    }

    public static IObservable<int> RequestedDownloads => Current.RequestedCount;

    public static IObservable<int> CompletedDownloads => Current.CompletedCount;

    /// <summary>Creates an HTTP client with a timeout. Set when the app starts.</summary>
    public static Func<TimeSpan, HttpClient> CreateClient
    {
        get => Current.CreateClient;
        // Discards the shared client, which the previous function has created.
        set => (Current.CreateClient, Current.Http) = (value, null);
    }

    /// <summary>The HTTP client that tells servers about the app in its headers.</summary>
    public static HttpClient Http => Current.Http ??= CreateAppClient();

    /// <summary>Downloads a file. If the timeout is 0, only that of the HTTP client applies.</summary>
    public static Promise<byte[]> DownloadBytes(string uri, int timeoutSeconds = 0) =>
        WrapCounter(PerformPrefixReplacement(uri).Then(url => Download(url, timeoutSeconds)));

    public static Promise<string> DownloadText(
        string uri, Func<byte[], string>? textDecoder = null, int timeoutSeconds = 0) =>
        DownloadBytes(uri, timeoutSeconds).Then(textDecoder ?? Encoding.UTF8.GetString);

    public static Promise<JsonNode> DownloadJson(string uri) => DownloadText(uri).Then(JsonNode.Parse);

    public static Promise<Stream> StreamBytes(string uri, string? ifNoneMatchEtag = null, int timeoutSeconds = 0) =>
        WrapCounter(PerformPrefixReplacement(uri).Then(url =>
            IsStreamed(url)
                ? StreamBytesAsync(url, ifNoneMatchEtag).PromiseOnMainThread().Then(Stream (stream) => stream)
                : DownloadBytes(uri, timeoutSeconds).Then(Stream (bytes) => new MemoryStream(bytes))));

    public static Promise<HttpResponseHeaders> DownloadHeaders(string url, TimeSpan timeout) =>
        WrapCounter(PerformPrefixReplacement(url).Then(target => FetchHeaders(target, timeout).PromiseOnMainThread())
            .Catch(HttpResponseHeaders (error) => throw new FileNotFoundException($"Could not fetch '{url}'", error)));

    /// <summary>Returns the URL on the staging server, or the same URL if there is none.</summary>
    public static Promise<string> PerformPrefixReplacement(string url) =>
        ServiceManager.DependOn<IStagingConfiguration>(typeof(NetworkResource))
            .Then(s => s.PerformPrefixReplacement(url));

    /// <summary>Creates a provider for everything below a URL. It decompresses files that end with ".gz".</summary>
    public static UrlPrefixAssetProvider CreateUrlPrefixAssetProvider(string urlPrefix) => new(urlPrefix);

    private static bool IsStreamed(string url) =>
        IsWeb(url) || url.StartsWith(FileScheme, StringComparison.Ordinal)
        || url.StartsWith(StreamingAssetsScheme, StringComparison.Ordinal);

    private static bool IsWeb(string url) =>
        url.StartsWith(HttpScheme, StringComparison.Ordinal) || url.StartsWith(HttpsScheme, StringComparison.Ordinal);

    private static bool HasScheme(string url, string scheme) =>
        url.StartsWith(scheme, StringComparison.OrdinalIgnoreCase);

    private static Promise<byte[]> Download(string url, int timeoutSeconds)
    {
        if (HasScheme(url, RemoteConfigScheme))
            return Promise<byte[]>.Resolved(DownloadRemoteConfig(url[RemoteConfigScheme.Length..]));
        if (IsWeb(url))
            return DownloadHttpBytesAsync(url, timeoutSeconds).PromiseOnMainThread();
        if (HasScheme(url, DataScheme))
            return Promise<byte[]>.Resolved(DecodeData(url));
        if (HasScheme(url, FileScheme))
            return File.ReadAllBytesAsync(url[FileScheme.Length..]).PromiseOnMainThread();
        if (HasScheme(url, StreamingAssetsScheme))
            return File.ReadAllBytesAsync(PackagedPath(url)).PromiseOnMainThread();
        throw new ArgumentOutOfRangeException(nameof(url), "Unknown scheme for URI " + url);
    }

    /// <summary>Returns the path of a packaged file. Throws if it is outside the content folder, since URLs can come
    /// from downloaded documents.</summary>
    private static string PackagedPath(string url) =>
        SafePath.GetPathBelow(Stage.Running.Host.Folders.Content, url[StreamingAssetsScheme.Length..]);

    private static byte[] DecodeData(string url)
    {
        var comma = url.IndexOf(',');
        if (comma < 0)
            throw new FormatException("A data URL needs a comma.");
        var payload = url[(comma + 1)..];
        return url.AsSpan(0, comma).Contains(";base64", StringComparison.Ordinal)
            ? Convert.FromBase64String(payload)
            : Encoding.UTF8.GetBytes(Uri.UnescapeDataString(payload));
    }

    private static byte[] DownloadRemoteConfig(string path)
    {
        var segments = path.Split('/').Select(Uri.UnescapeDataString).ToArray();
        var config = ServiceManager.GetInstance<IRemoteConfig>()
            ?? throw new InvalidOperationException("There is no remote configuration yet.");
        if (segments.Length == 1)
            return config.GetBytes(segments[0]);
        var node = JsonNode.Parse(config.GetString(segments[0]));
        foreach (var segment in segments.Skip(1))
        {
            node = node.Kind switch
            {
                JsonKind.Object => node[segment],
                JsonKind.Array when int.TryParse(segment, out var index) && index >= 0 => node[index],
                _ => throw new InvalidDataException($"{segment} not found in {path}"),
            };
        }

        return Encoding.UTF8.GetBytes(node.Kind switch
        {
            JsonKind.Null => "null",
            JsonKind.Boolean => node.AsBool.ToString(),
            _ => node.AsText,
        });
    }

    private static Promise<T> WrapCounter<T>(Promise<T> promise)
    {
        var state = Current;
        state.RequestedCount.Value++;
        promise.WhenSettled(() => state.CompletedCount.Value++);
        return promise;
    }

    private static HttpClient CreateAppClient()
    {
        var program = Stage.Running.Host.Program;
        var device = Stage.Running.Host.Device;
        var client = CreateClient(RequestTimeout);
        client.DefaultRequestHeaders.Add("X-App-Id", program.Id);
        client.DefaultRequestHeaders.Add("X-Platform", device.Platform);
        client.DefaultRequestHeaders.Add("X-App-Version", program.Version);
        return client;
    }

    private sealed class State
    {
        public Observable<int> RequestedCount { get; } = new();
        public Observable<int> CompletedCount { get; } = new();
        public Func<TimeSpan, HttpClient> CreateClient { get; set; } = static timeout => new() { Timeout = timeout };
        public HttpClient? Http { get; set; }
    }
}
