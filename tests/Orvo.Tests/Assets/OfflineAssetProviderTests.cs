/*
 * Tests the provider that keeps downloaded copies on the disk and revalidates them by entity tag.
 * Copies lie in a folder below the cache folder; the tags and the files of unfinished downloads
 * lie in the cache folder itself. The constructor serves the home page for every test. Several
 * tests create a second provider, which starts from what the first one left on the disk, and then
 * compare Statuses, the list of answers: 200 for a full one, 304 for an unchanged copy, 0 for
 * none.
 */
using System.IO.Compression;
using System.Net;
using System.Runtime.CompilerServices;
using static Orvo.Remoting.Storage.OfflineAssetProvider;

namespace Orvo.Tests.Assets;

public sealed class OfflineAssetProviderTests : ContentTest
{
    private const string Home = "pages/home.json";

    private string Cache => Host.Folders.Cache;

    /// <summary>
    /// Reads the disk anew at each use, so that waits can poll it. Files directly in the cache
    /// folder, such as the tags, are left out.
    /// </summary>
    private IEnumerable<string> CachedTexts =>
        Directory.GetDirectories(Cache).SelectMany(Directory.GetFiles).Select(File.ReadAllText);

    public OfflineAssetProviderTests() => Serve(Home, """{"title":"Home"}""");

    /// <summary>Waits until the entity tags are written to the disk.</summary>
    private void WaitForTags()
    {
        // The steps give the provider time to begin writing, and the wait then covers the writing
        // itself.
        Host.Step(6 * 60);
        Host.WaitUntil(() => Directory.GetFiles(Cache, "*_etags.json").Length > 0);
    }

    [Fact]
    public void RevalidatesAndUsesTheCacheOffline()
    {
        Assert.Equal("Home", Wait(CreateProvider(Strategy.NetworkThenCache).Json(Home))["title"].AsText);
        WaitForTags();
        // A new provider has to take the tag from the disk, so the 304 shows that it was stored.
        Assert.Equal("Home", Wait(CreateProvider(Strategy.NetworkThenCache).Json(Home))["title"].AsText);
        Assert.Equal([200, 304], Statuses);

        Cloud.SimulatesOffline = true;
        Assert.Equal("Home", Wait(CreateProvider(Strategy.NetworkThenCache).Json(Home))["title"].AsText);
        Assert.Equal([200, 304, 0], Statuses);
    }

    [Theory]
    [InlineData(Strategy.NetworkThenCache, true)]
    [InlineData(Strategy.NetworkThenCache, false)]
    [InlineData(Strategy.CacheThenNetwork, true)]
    [InlineData(Strategy.Race, false)]
    public void NeverReturnsATruncatedResponse(Strategy strategy, bool isTold)
    {
        // With 0 hours a copy expires at once, so CacheThenNetwork asks the web as well.
        var provider = CreateProvider(strategy, hours: 0);
        var old = Wait(provider.Text(Home));
        // The copy may be written after the text has been returned, and the test needs it as the
        // fallback.
        Host.WaitUntil(() => CachedTexts.Any());
        Serve(Home, """{"title":"New home"}""");
        Cloud.Web.Interceptor = _ => Task.FromResult<HttpResponseMessage?>(
            new(HttpStatusCode.OK) { Content = new CutBody(isTold) });
        Assert.Equal(old, Wait(provider.Text(Home)));
        Assert.Equal([old], CachedTexts);

        Cloud.Web.Interceptor = null;
        Assert.Equal("""{"title":"New home"}""", Wait(CreateProvider(Strategy.NetworkThenCache).Text(Home)));
    }

    [Fact]
    public void NeverReturnsATruncatedCompressedResponse()
    {
        MemoryStream packed = new();
        // Without compression, the packed zeros take more than 100,000 bytes, so half of them can
        // be cut off; compressed, they would be far shorter than the 50,000 bytes taken.
        using (GZipStream packing = new(packed, CompressionLevel.NoCompression, leaveOpen: true))
            packing.Write(new byte[100_000]);
        // The content announces the cut length itself, so only the unfinished gzip data shows that
        // something is missing.
        ByteArrayContent cut = new(packed.ToArray()[..50_000]);
        cut.Headers.ContentEncoding.Add("gzip");
        Cloud.Web.Interceptor = _ => Task.FromResult<HttpResponseMessage?>(new(HttpStatusCode.OK) { Content = cut });
        WaitForError(CreateProvider(Strategy.NetworkThenCache).Bytes(Home));
        Host.Step(2);
        Assert.Empty(CachedTexts);
    }

    [Fact]
    public void StoresNoCopyOfAPartlyReadResponse()
    {
        // Only 5 bytes are read before disposal, so the download is incomplete and neither a copy
        // nor a temporary file may remain.
        using (var stream = Wait(CreateProvider(Strategy.NetworkThenCache).StreamBytes(Home)))
            stream.ReadExactly(new byte[5]);
        Host.Step(2);
        Assert.Empty(CachedTexts);
        Assert.Empty(Directory.GetFiles(Cache));
    }

    [Fact]
    public void DeletesTheTemporaryFileOfAnAbandonedStream()
    {
        ReadAndForget();
        GC.Collect();
        GC.WaitForPendingFinalizers();
        Host.Step();
        Assert.Empty(Directory.GetFiles(Cache));
    }

    /// <summary>
    /// If this were inlined, the stream could stay referenced from the caller's frame, and the
    /// collection would not reach it.
    /// </summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private void ReadAndForget()
    {
        Wait(CreateProvider(Strategy.NetworkThenCache).StreamBytes(Home)).ReadExactly(new byte[5]);
        Assert.Single(Directory.GetFiles(Cache));
    }

    [Theory]
    [InlineData(Strategy.NetworkThenCache)]
    [InlineData(Strategy.CacheThenNetwork)]
    [InlineData(Strategy.Race)]
    public void WorksWithoutACacheFolder(Strategy strategy)
    {
        Directory.Delete(Cache, recursive: true);
        // A file in the folder's place keeps the provider from creating the folder again.
        File.WriteAllText(Cache, "");
        Assert.Contains("Home", Wait(CreateProvider(strategy).Text(Home)));
        Assert.Contains("Home", Wait(CreateProvider(strategy).Text(Home)));
    }

    [Theory]
    [InlineData(Strategy.NetworkThenCache)]
    [InlineData(Strategy.Race)]
    public void DownloadsDeletedCopiesAgain(Strategy strategy)
    {
        var provider = CreateProvider(strategy);
        var page = Wait(provider.Text(Home));
        Host.WaitUntil(() => CachedTexts.Any());
        Directory.Delete(Directory.GetDirectories(Cache).Single(), recursive: true);
        Assert.Equal(page, Wait(provider.Text(Home)));
        // The tag outlives the copy: the server answers 304, the copy turns out to be missing, and
        // the page is requested again in full.
        Assert.Equal([200, 304, 200], Statuses);
        Host.WaitUntil(() => CachedTexts.Any());
    }

    /// <summary>
    /// Copies are valid for 1 hour. One from 2 hours ago is expired, and so is one dated 700 hours
    /// ahead, as a wrong clock could leave it.
    /// </summary>
    [Theory]
    [InlineData(-2)]
    [InlineData(700)]
    public void RevalidatesOnlyExpiredCopies(int hours)
    {
        var provider = CreateProvider(Strategy.CacheThenNetwork, hours: 1);
        Wait(provider.Text(Home));
        Wait(provider.Text(Home));
        Assert.Equal([200], Statuses);
        foreach (var copy in Directory.GetDirectories(Cache).SelectMany(Directory.GetFiles))
            File.SetLastWriteTimeUtc(copy, DateTime.UtcNow.AddHours(hours));
        Assert.Contains("Home", Wait(provider.Text(Home)));
        Assert.Equal([200, 304], Statuses);
    }

    [Fact]
    public void RetriesOnlyAfterATimeout()
    {
        Cloud.Web.Interceptor = _ => throw new TaskCanceledException();
        var slow = CreateProvider(Strategy.NetworkThenCache, retries: 2).Text(Home);
        Host.WaitUntil(() =>
        {
            Host.Step();
            return !slow.IsPending;
        });
        Assert.IsType<TimeoutException>(slow.Error);
        Assert.Equal($"Fetching {ContentAddress}{Home} timed out after 2 retries.", slow.Error.Message);
        // One attempt and 2 retries.
        Assert.Equal(3, Statuses.Count);

        Cloud.Web.Interceptor = null;
        var missing = WaitForError(CreateProvider(Strategy.NetworkThenCache, retries: 2).Text("none"));
        Assert.IsType<FileNotFoundException>(Assert.IsType<AggregateException>(missing).InnerExceptions[1]);
        // A missing file isn't retried: 3 + 1 = 4 requests.
        Assert.Equal(4, Statuses.Count);
    }

    [Fact]
    public void DeletesTheLeastRecentlyUsedCopies()
    {
        var provider = CreateProvider(Strategy.NetworkThenCache, limit: 100);
        // The sizes of a and b make 90 of the 100 allowed. With c it would be 130, so a, the least
        // recently used, goes and 70 remain.
        foreach (var (name, size) in new[] { ("a", 60), ("b", 30), ("c", 40) })
        {
            Serve(name, new string(name[0], size));
            Wait(provider.Text(name));
            // Ages all copies by an hour in each round, so the order of use is clear even where
            // the file system's times are coarse.
            foreach (var copy in Directory.GetDirectories(Cache).SelectMany(Directory.GetFiles))
                File.SetLastAccessTimeUtc(copy, File.GetLastAccessTimeUtc(copy).AddHours(-1));
        }

        Assert.Equal([new string('b', 30), new string('c', 40)], CachedTexts.Order());
    }

    [Fact]
    public void AResponseWithoutATagRemovesTheOldTag()
    {
        Wait(CreateProvider(Strategy.NetworkThenCache).Text(Home));
        WaitForTags();
        Cloud.Web.Interceptor = static _ => Task.FromResult<HttpResponseMessage?>(
            new(HttpStatusCode.OK) { Content = new StringContent("from elsewhere") });
        Assert.Equal("from elsewhere", Wait(CreateProvider(Strategy.NetworkThenCache).Text(Home)));
        Host.Step(6 * 60);
        // Entity tags have quotes, which JSON escapes, so a file without an escaped quote holds no
        // tag.
        Host.WaitUntil(() => !File.ReadAllText(Directory.GetFiles(Cache, "*_etags.json").Single()).Contains("\\\""));
        Cloud.Web.Interceptor = null;
        // With the old tag, the server would answer 304, and the text from elsewhere would pass
        // for the home page.
        Assert.Contains("Home", Wait(CreateProvider(Strategy.NetworkThenCache).Text(Home)));
    }

    [Fact]
    public void DownloadsAgainIfTheTagsAreDamaged()
    {
        Wait(CreateProvider(Strategy.NetworkThenCache).Text(Home));
        WaitForTags();
        File.WriteAllText(Directory.GetFiles(Cache, "*_etags.json").Single(), """{"half":""");
        Assert.Contains("Home", Wait(CreateProvider(Strategy.NetworkThenCache).Text(Home)));
        Assert.Equal([200, 200], Statuses);
    }

    /// <summary>After a power cut, the copy could be empty, and the server would still call it valid.</summary>
    [Fact]
    public void StoresNoTagOfACopyThatCannotBeFlushed()
    {
        Wait(CreateProvider(Strategy.NetworkThenCache).Text(Home));
        Host.WaitUntil(() => CachedTexts.Any());
        // The exclusive lock keeps the provider from opening the copy to flush it while the tags
        // are written.
        using (File.Open(Directory.GetDirectories(Cache).SelectMany(Directory.GetFiles).Single(), FileMode.Open,
            FileAccess.ReadWrite, FileShare.None))
        {
            WaitForTags();
        }

        Wait(CreateProvider(Strategy.NetworkThenCache).Text(Home));
        Assert.Equal([200, 200], Statuses);
    }

    [Fact]
    public void NamesCopiesByTheirAddress()
    {
        Serve("a b.txt", "short");
        Serve(new string('x', 130), "long");
        var provider = CreateProvider(Strategy.NetworkThenCache, name: "ContentAssets");
        Wait(provider.Text("a b.txt"));
        Wait(provider.Text(new string('x', 130)));
        var folder = Directory.GetDirectories(Cache).Single();
        // The folder name must stay the same between runs, or the copies of earlier runs would not
        // be found.
        Assert.Equal("uadH6Gto2P9VB5sKrB5GqG4ca5C", Path.GetFileName(folder));
        var names = Directory.GetFiles(folder).Select(f => Path.GetFileName(f)!).OrderBy(n => n.Length).ToArray();
        Assert.Equal("https%3a%2f%2fcontent.tirro.example%2fa%20b.txt", names[0]);
        // The escaped address would have 38 + 130 = 168 characters. The name keeps its first 80,
        // followed by three underscores and 40 more characters.
        Assert.Equal(123, names[1].Length);
        Assert.Equal("xx___", names[1][78..83]);
    }

    /// <summary>A body that ends after half of its announced length, with or without an error.</summary>
    private sealed class CutBody : HttpContent
    {
        private readonly bool _isTold;

        public CutBody(bool isTold)
        {
            _isTold = isTold;
            Headers.ContentLength = 20;
        }

        protected override async Task SerializeToStreamAsync(Stream stream, TransportContext? context)
        {
            // Writes 9 of the 20 announced bytes. Without the exception, the missing rest is the
            // only sign of the cut.
            await stream.WriteAsync("{\"title\":"u8.ToArray());
            if (_isTold)
                throw new IOException("The connection is gone.");
        }

        protected override bool TryComputeLength(out long length)
        {
            length = 20;
            return true;
        }
    }
}
