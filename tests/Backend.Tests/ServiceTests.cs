/*
 * Tests the services that a cloud offers through its web client, such as content, country and
 * links, and also its messages and event records. The constructor fills the content folder before
 * a test opens a device. Requests go through a client of Web.CreateClient, which answers the known
 * hosts itself unless the options name a server for them. Test-specific files are written into the
 * same folder before the request.
 */
using System.Globalization;
using System.IO.Compression;
using System.Net;
using System.Net.Http.Headers;
using System.Text;

namespace Backend.Tests;

public class ServiceTests : DevicesTest
{
    private const string Page = "https://content.tirro.example/pages/home.json";

    private readonly string _content;

    public ServiceTests()
    {
        _content = Path.Combine(Folder, "content", "pages");
        Directory.CreateDirectory(_content);
        // The JSON has 16 characters, so the file has 3016 bytes, the length that the test of tags
        // expects.
        File.WriteAllText(Path.Combine(_content, "home.json"), """{"title":"Home"}""" + new string(' ', 3000));
        // Lies beside the content folder, as the target for paths that try to leave it.
        File.WriteAllText(Path.Combine(Folder, "secret.txt"), "outside");
    }

    [Fact]
    public async Task ServesContentWithTagAndLength()
    {
        using var client = Open("a").Web.CreateClient();
        var first = await client.GetAsync(Page);
        Assert.Equal((HttpStatusCode.OK, 3016L), (first.StatusCode, first.Content.Headers.ContentLength));
        Assert.StartsWith("""{"title":"Home"}""", await first.Content.ReadAsStringAsync());
        // The file is closed even if the response isn't disposed.
        File.Open(Path.Combine(_content, "home.json"), FileMode.Open, FileAccess.Read, FileShare.None).Dispose();

        // A HEAD request must report the length and tag of the full answer.
        using var head = await client.SendAsync(new(HttpMethod.Head, Page));
        Assert.Equal((3016L, first.Headers.ETag), (head.Content.Headers.ContentLength, head.Headers.ETag));
        Assert.Equal(HttpStatusCode.NotModified, (await Ask(first.Headers.ETag!.ToString())).StatusCode);
        // The prefix marks a weak tag, which If-None-Match treats as equal to the strong one.
        Assert.Equal(HttpStatusCode.NotModified, (await Ask("W/" + first.Headers.ETag)).StatusCode);
        // Other content gets another tag, so the old one no longer saves the download.
        File.WriteAllText(Path.Combine(_content, "home.json"), "{}");
        Assert.Equal(HttpStatusCode.OK, (await Ask(first.Headers.ETag.ToString())).StatusCode);

        async Task<HttpResponseMessage> Ask(string tag)
        {
            using HttpRequestMessage request = new(HttpMethod.Get, Page);
            request.Headers.IfNoneMatch.Add(EntityTagHeaderValue.Parse(tag));
            return await client.SendAsync(request);
        }
    }

    /// <summary>
    /// The first file is merely missing; the others climb out of the folder with plain or encoded
    /// dots, slashes and backslashes. For example, pages/%2e%2e%2f%2e%2e%2fsecret.txt decodes to
    /// pages/../../secret.txt, which would reach the file beside the folder. Both kinds get the
    /// same answer.
    /// </summary>
    [Theory]
    [InlineData("https://content.tirro.example/none.json")]
    [InlineData("https://content.tirro.example/../secret.txt")]
    [InlineData("https://content.tirro.example/%2e%2e/secret.txt")]
    [InlineData("https://content.tirro.example/pages/%2e%2e%2f%2e%2e%2fsecret.txt")]
    [InlineData("https://content.tirro.example/pages%5c..%5c..%5csecret.txt")]
    public async Task ServesNothingOutsideTheContentFolder(string address)
    {
        using var client = Open("a").Web.CreateClient();
        Assert.Equal(HttpStatusCode.NotFound, (await client.GetAsync(address)).StatusCode);
    }

    [Fact]
    public async Task RequestsFailWithoutANetwork()
    {
        var cloud = Open("a");
        using var client = cloud.Web.CreateClient();
        foreach (var (address, body) in CloudHosts.Connectivity)
            Assert.Equal(body, await client.GetStringAsync(address));
        // The same address answered just before, so only the simulated state can make it fail.
        cloud.SimulatesOffline = true;
        await Assert.ThrowsAsync<HttpRequestException>(() => client.GetAsync(CloudHosts.Connectivity[0].Address));
        cloud.SimulatesOffline = false;
        // A response from the interceptor takes the place of the page, which would otherwise be
        // found.
        cloud.Web.Interceptor = _ => Task.FromResult<HttpResponseMessage?>(new(HttpStatusCode.BadGateway));
        Assert.Equal(HttpStatusCode.BadGateway, (await client.GetAsync(Page)).StatusCode);
    }

    [Fact]
    public async Task SendsRequestsToOtherHostsAndConfiguredServers()
    {
        using OwnPort port = new();
        using HttpListener server = new();
        // HttpListener accepts only prefixes that end with a slash.
        Uri address = new(port.Address + "/");
        server.Prefixes.Add(address.ToString());
        server.Start();
        // Not awaited, because the loop answers calls for as long as the server listens.
        _ = AnswerAsync();
        var cloud = Open(Options("a") with
        {
            ServersByHost = new Dictionary<string, Uri> { [CloudHosts.Content] = address },
        });
        using var client = cloud.Web.CreateClient();
        Assert.Equal("/x?y=1", await client.GetStringAsync(new Uri(address, "x?y=1")));
        // A path must not lead to another host.
        Assert.Equal("//evil.example/x", await client.GetStringAsync("https://content.tirro.example//evil.example/x"));

        async Task AnswerAsync()
        {
            while (server.IsListening)
            {
                var call = await server.GetContextAsync();
                // The test compares plain text, so the client has to unpack the answer.
                call.Response.AddHeader("Content-Encoding", "gzip");
                // Disposing this stream writes the rest of the packed data and closes the output,
                // which completes the response.
                await using GZipStream packing = new(call.Response.OutputStream, CompressionLevel.Fastest);
                // Returns the path as it arrived, so that the test sees any change made on the
                // way.
                packing.Write(Encoding.UTF8.GetBytes(call.Request.RawUrl!));
            }
        }
    }

    /// <summary>
    /// The first catalogue has songs for the system's region. The second doesn't list that region,
    /// and the answer is its first country, although that one's list is empty.
    /// </summary>
    [Theory]
    [InlineData("""{"locales":[{"xx":[]},{"LOCAL":["s1"]}]}""", "LOCAL")]
    [InlineData("""{"locales":[{"xx":[]},{"yy":["s1"]}]}""", "xx")]
    public async Task ResolvesACountryThatHasSongs(string catalogue, string expected)
    {
        // The system's region in lower case.
        var region = RegionInfo.CurrentRegion.TwoLetterISORegionName.ToLowerInvariant();
        File.WriteAllText(Path.Combine(_content, "songs.json"), catalogue.Replace("LOCAL", region));
        using var client = Open(Options("a") with { SongCatalogue = "pages/songs.json" }).Web.CreateClient();
        var answer = JsonNode.Parse(await client.GetStringAsync("https://country.tirro.example/resolve"));
        Assert.Equal(("ok", expected.Replace("LOCAL", region)), (answer["result"].AsText, answer["Country"].AsText));
    }

    [Fact]
    public async Task ResolvesASharedLinkToItsRoute()
    {
        using var client = Open("a").Web.CreateClient();
        var made = await Post("generate", """{"url":"play/playlist/?ids=1,2"}""");
        var link = made["link"].AsText;
        // Only a server has links that browsers can open.
        var route = link.StartsWith(CloudLinks.Scheme, StringComparison.Ordinal)
            ? link[CloudLinks.Scheme.Length..]
            : new Uri(link).PathAndQuery;
        // Only the part after the scheme or host is resolved, as an application would receive it.
        var resolved = await Post("resolve", $$"""{"link":"{{route}}"}""");
        Assert.Equal("play/playlist/?ids=1,2", resolved["url"].AsText);
        Assert.Equal("error", (await Post("resolve", "no JSON"))["status"].AsText);
        // Applies to the later requests of this client, so it must come after those that should
        // succeed.
        client.DefaultRequestHeaders.Authorization = new("Bearer", "somebody else's");
        Assert.NotEqual("ok", (await Post("generate", """{"url":"home/"}"""))["status"].AsText);

        // Reads the body whatever the status code is, because the error cases need it too.
        async Task<JsonNode> Post(string what, string body) => JsonNode.Parse(await (await client.PostAsync(
            $"https://links.tirro.example/{what}", new StringContent(body))).Content.ReadAsByteArrayAsync());
    }

    [Fact]
    public async Task MessagesWaitForTheirDevice()
    {
        var (a, b) = (Open("a"), Open("b"));
        var token = await b.Messaging.GetTokenAsync();
        Close(b);
        Dictionary<string, string> data = new() { ["url"] = "home/" };
        // Sent while b is closed. The second message goes to another receiver and must not be
        // counted.
        await a.Messaging.SendAsync(token, new(null, "Practise!", data));
        await a.Messaging.SendAsync("elsewhere", new(null, null, new Dictionary<string, string>()));
        List<CloudMessage> heard = [];
        // Opening the same device name again gives it the token from before.
        Open("b").Messaging.MessageReceived += heard.Add;
        await Until(() => heard.Count == 1);
        Assert.Equal(("Practise!", "home/"), (heard[0].Text, heard[0].Data["url"]));
    }

    [Fact]
    public async Task RecordsEventsWithTheirParameters()
    {
        var records = Open("a").Recorder;
        // Set before the event, since a record holds the properties along with its parameters.
        records.SetProperty("tuning", "standard");
        records.LogEvent("song_play", [new("song_id", "x"), new("tempo", 0.5), new("count", 3)]);
        var record = (await records.ReadAsync(1)).Single();
        Assert.Equal("song_play", record.Name);
        Assert.Equal("""{"song_id":"x","tempo":0.5,"count":3}""", record.Parameters.ToJson());
        Assert.Equal("""{"tuning":"standard"}""", record.Properties.ToJson());
        // Nothing is recorded from here on, so the last record is still song_play.
        records.IsEnabled = false;
        records.LogEvent("song_end");
        Assert.Equal("song_play", (await records.ReadAsync(1)).Single().Name);
    }
}
