/*
 * Tests downloads from the remote configuration, data addresses, the web, the app's own files and
 * the disk. The configuration is a fixed service that AddServices registers and that the tests of
 * addresses await before they download. Web content comes from Serve, and an interceptor can watch
 * the requests. Further tests cover entity tags, request headers, coroutines and gzip files.
 */
using System.IO.Compression;
using System.Net.Http.Headers;
using Modules.Init;
using Orvo.Remoting;

namespace Orvo.Tests.Assets;

public sealed class NetworkResourceTests : ContentTest
{
    /// <summary>
    /// One value is JSON that the path of an address can enter, the other is plain text under a key
    /// with a blank, which the address writes as %20.
    /// </summary>
    private readonly FixedConfig _config = new()
    {
        ["k"] = """{"items":[{"name":"ukulele","tuned":true,"strings":4,"case":null}]}""", ["a b"] = "plain",
    };

    protected override void AddServices() => ServiceManager.AddRecipe<IRemoteConfig>(() => _config);

    /// <summary>
    /// A path into the configuration yields a single value as text. The array yields an empty text,
    /// and the JSON null yields the word null.
    /// </summary>
    [Theory]
    [InlineData("rcfg://a%20b", "plain")]
    [InlineData("RCFG://k/items/0/name", "ukulele")]
    [InlineData("rcfg://k/items/0/tuned", "True")]
    [InlineData("rcfg://k/items/0/strings", "4")]
    [InlineData("rcfg://k/items/0/case", "null")]
    [InlineData("rcfg://k/items", "")]
    [InlineData("rcfg://k/x", "")]
    [InlineData("data:text/plain,a%20b", "a b")]
    [InlineData("data:text/plain;base64,w6k=", "é")]
    [InlineData("https://content.tirro.example/a.txt", "A page")]
    [InlineData("streamingassets://kill-switch.txt", null)]
    public void DownloadsFromEveryScheme(string address, string? text)
    {
        Wait(ServiceManager.Get<IRemoteConfig>());
        Serve("a.txt", "A page");
        // Null in a row stands for the content of the app's own file, which is looked up here.
        text ??= Host.Stage.Resources.FindText("kill-switch.txt");
        Assert.Equal(text, Wait(NetworkResource.DownloadText(address)));
        using StreamReader reader = new(Wait(NetworkResource.StreamBytes(address)));
        Assert.Equal(text, reader.ReadToEnd());
    }

    /// <summary>
    /// In the first row, y is looked for below x, which is missing, and that is an error; a missing
    /// last step alone gives an empty text in the test above.
    /// </summary>
    [Theory]
    [InlineData("rcfg://k/x/y", typeof(InvalidDataException), "y not found in k/x/y")]
    [InlineData("HTTP://a.example/", typeof(ArgumentOutOfRangeException), "Unknown scheme for URI HTTP://a.example/")]
    [InlineData(ContentAddress + "none", typeof(HttpRequestException), $"NotFound while fetching {ContentAddress}none: Not Found")]
    [InlineData("streamingassets://../secret.txt", typeof(ArgumentException), "is not a path below its folder")]
    [InlineData("data:none", typeof(FormatException), "comma")]
    public void ReportsAndCountsFailures(string address, Type kind, string message)
    {
        Wait(ServiceManager.Get<IRemoteConfig>());
        var error = WaitForError(NetworkResource.DownloadBytes(address));
        Assert.IsType(kind, error);
        Assert.Contains(message, error.Message);
        // A failed download counts as completed too, so the two numbers agree again.
        Assert.Equal((1, 1), (NetworkResource.RequestedDownloads.Value, NetworkResource.CompletedDownloads.Value));
    }

    [Fact]
    public void ReadsALocalFileAgainOnlyIfItChanged()
    {
        var file = Path.Combine(Host.Folders.Cache, "a.txt");
        File.WriteAllText(file, "one");
        string tag;
        using (var first = Wait(NetworkResource.StreamBytes("file://" + file)))
            tag = Assert.IsType<StreamWithEtag>(first).ETag;
        // The same tag leads to an error that carries it, not to a stream.
        var unchanged = WaitForError(NetworkResource.StreamBytes("file://" + file, tag));
        Assert.Equal(tag, Assert.IsType<NetworkResourceNotModifiedException>(unchanged).ETag);
        // The content stays the same, so a new write time alone must make the tag outdated.
        File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddMinutes(1));
        Wait(NetworkResource.StreamBytes("file://" + file, tag)).Dispose();
    }

    [Fact]
    public void SendsTheApplicationAndPlatformInHeaders()
    {
        HttpRequestMessage? sent = null;
        Cloud.Web.Interceptor = request =>
        {
            sent = request;
            // Null lets the request go on to the served files.
            return Task.FromResult<HttpResponseMessage?>(null);
        };
        Serve("a.txt", "A page");
        Wait(Headers());
        Assert.Equal(HttpMethod.Head, sent?.Method);
        Assert.Equal(
            [Host.Program.Id, Host.Device.Platform, Host.Program.Version],
            new[] { "X-App-Id", "X-Platform", "X-App-Version" }.Select(name => sent?.Headers.GetValues(name).Single()));
        Cloud.SimulatesOffline = true;
        Assert.IsType<FileNotFoundException>(WaitForError(Headers()));

        static Promise<HttpResponseHeaders> Headers() =>
            NetworkResource.DownloadHeaders(ContentAddress + "a.txt", TimeSpan.FromSeconds(5));
    }

    [Fact]
    public void DownloadsInACoroutine()
    {
        Serve("a.txt", "A page");
        Runner runner = new();
        Show(new SceneObject("Runner") { runner });
        // The coroutines hand their results over through these promises.
        Promise<byte[]> page = new(), missing = new();
        runner.StartRoutine(NetworkResource.DownloadCoroutine(ContentAddress + "a.txt", page));
        runner.StartRoutine(NetworkResource.DownloadCoroutine(ContentAddress + "none", missing));
        Assert.Equal("A page"u8.ToArray(), Wait(page));
        Assert.StartsWith(
            ContentAddress + "none ", Assert.IsType<FileNotFoundException>(WaitForError(missing)).Message);
    }

    [Fact]
    public void UnpacksCompressedFiles()
    {
        MemoryStream packed = new();
        // The packing must be closed before the bytes are taken, since gzip writes its last block
        // and checksum then. ToArray still works on the closed memory stream.
        using (GZipStream packing = new(packed, CompressionLevel.Fastest))
            packing.Write("A page"u8);
        Serve("a.txt.gz", packed.ToArray());
        UrlPrefixAssetProvider unpacking = new(ContentAddress);
        Assert.Equal("A page", Wait(unpacking.Text("a.txt.gz")));
        // With false, the provider returns the packed bytes as they came.
        Assert.Equal(packed.ToArray(), Wait(new UrlPrefixAssetProvider(ContentAddress, false).Bytes("a.txt.gz")));
        Assert.NotEmpty(Assert.IsType<StreamWithEtag>(Wait(unpacking.StreamBytes("a.txt.gz"))).ETag);
    }

    /// <summary>
    /// Gives the coroutines an object to run on.
    /// </summary>
    private sealed class Runner : Behaviour;
}
