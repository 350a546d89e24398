using System.Net;
using System.Net.Http.Headers;

namespace Backend.Tests;

public sealed class ServiceTests : CloudTest
{
    private const string Page = "https://content.tirro.example/pages/home.json";

    private readonly string _content;

    public ServiceTests()
    {
        _content = Path.Combine(Folder, "content", "pages");
        Directory.CreateDirectory(_content);
        File.WriteAllText(Path.Combine(_content, "home.json"), """{"title":"Home"}""" + new string(' ', 3000));
        File.WriteAllText(Path.Combine(Folder, "secret.txt"), "outside");
    }

    [Fact]
    public async Task ContentIsServedWithTagsLengthAndPacking()
    {
        using var client = Open("a").Web.CreateClient();
        var first = await client.GetAsync(Page);
        Assert.Equal((HttpStatusCode.OK, 3016L), (first.StatusCode, first.Content.Headers.ContentLength));
        Assert.StartsWith("""{"title":"Home"}""", await first.Content.ReadAsStringAsync());

        Assert.Equal(HttpStatusCode.NotModified, (await Ask(first.Headers.ETag!.ToString())).StatusCode);
        Assert.Equal(HttpStatusCode.NotModified, (await Ask("W/" + first.Headers.ETag)).StatusCode);
        File.WriteAllText(Path.Combine(_content, "home.json"), "{}");
        Assert.Equal(HttpStatusCode.OK, (await Ask(first.Headers.ETag.ToString())).StatusCode);

        async Task<HttpResponseMessage> Ask(string tag)
        {
            using HttpRequestMessage request = new(HttpMethod.Get, Page);
            request.Headers.IfNoneMatch.Add(EntityTagHeaderValue.Parse(tag));
            return await client.SendAsync(request);
        }
    }

    [Theory]
    [InlineData("https://content.tirro.example/none.json")]
    [InlineData("https://content.tirro.example/../secret.txt")]
    [InlineData("https://content.tirro.example/%2e%2e/secret.txt")]
    [InlineData("https://content.tirro.example/pages/%2e%2e%2f%2e%2e%2fsecret.txt")]
    [InlineData("https://content.tirro.example/pages%5c..%5c..%5csecret.txt")]
    public async Task NothingOutsideTheFolderCanBeReached(string address)
    {
        using var client = Open("a").Web.CreateClient();
        Assert.Equal(HttpStatusCode.NotFound, (await client.GetAsync(address)).StatusCode);
    }

    [Fact]
    public async Task WithoutANetworkNothingAnswersAndTestsCanBreakAnyCall()
    {
        var cloud = Open("a");
        using var client = cloud.Web.CreateClient();
        foreach (var (address, body) in CloudHosts.Connectivity)
            Assert.Equal(body, await client.GetStringAsync(address));
        cloud.IsOffline = true;
        await Assert.ThrowsAsync<HttpRequestException>(() => client.GetAsync(CloudHosts.Connectivity[0].Address));
        cloud.IsOffline = false;
        cloud.Web.Interference = _ => Task.FromResult<HttpResponseMessage?>(new(HttpStatusCode.BadGateway));
        Assert.Equal(HttpStatusCode.BadGateway, (await client.GetAsync(Page)).StatusCode);
    }

    [Fact]
    public async Task ASharedLinkLeadsBackToItsRoute()
    {
        using var client = Open("a").Web.CreateClient();
        var made = await Post("generate", """{"url":"play/playlist/?ids=1,2"}""");
        var link = new Uri(made["link"].AsText);
        Assert.Equal("play/playlist/?ids=1,2", (await Post("resolve", $$"""{"link":"{{link.PathAndQuery}}"}"""))["url"].AsText);

        async Task<JsonNode> Post(string what, string body) => JsonNode.Parse(await (await client.PostAsync(
            $"https://links.tirro.example/{what}", new StringContent(body))).Content.ReadAsByteArrayAsync());
    }

    [Fact]
    public async Task PublishedValuesAreTheirsAfterFetchAndActivationAndStay()
    {
        File.WriteAllText(Path.Combine(Folder, "content", "configuration.json"), """{"t3_a":"1","t3_map":{"x":[1]},"z":true}""");
        var (a, b) = (Open("a"), Open("b"));
        List<CloudMessage> heard = [];
        await b.Messaging.SubscribeAsync("velmora_system");
        b.Messaging.MessageReceived += heard.Add;
        var configuration = b.Configuration;
        configuration.SetDefaults([new("t3_b", 2.5)]);
        Assert.Equal(("", 2.5, ConfigurationSource.Default), (configuration.GetText("t3_a"), configuration.GetDouble("t3_b"), configuration.GetSource("t3_b")));
        await configuration.FetchAsync(TimeSpan.Zero);
        Assert.True(await configuration.ActivateAsync());
        Assert.Equal((1L, """{"x":[1]}""", true, 0L), (configuration.GetLong("t3_a"), configuration.GetText("t3_map"), configuration.GetBool("z"), configuration.GetLong("t3_map")));
        Assert.Equal(["t3_a", "t3_b", "t3_map"], configuration.GetKeys("t3_"));

        await a.Configuration.PublishAsync("t3_a", "7");
        await Until(() => heard.Count == 1);
        Assert.Equal("stale", heard[0].Data["remote_config_state"]);
        await configuration.FetchAsync(TimeSpan.FromHours(12));
        Assert.False(await configuration.ActivateAsync());
        await configuration.FetchAsync(TimeSpan.Zero);
        await configuration.ActivateAsync();
        Close(b);
        Assert.Equal("7", Open("b").Configuration.GetText("t3_a"));
    }

    [Fact]
    public async Task MessagesWaitUntilTheirDeviceRuns()
    {
        var (a, b) = (Open("a"), Open("b"));
        var token = await b.Messaging.GetTokenAsync();
        Close(b);
        await a.Messaging.SendAsync(token, new(null, "Practise!", new Dictionary<string, string> { ["url"] = "home/" }));
        await a.Messaging.SendAsync("elsewhere", new(null, null, new Dictionary<string, string>()));
        List<CloudMessage> heard = [];
        Open("b").Messaging.MessageReceived += heard.Add;
        await Until(() => heard.Count == 1);
        Assert.Equal(("Practise!", "home/"), (heard[0].Text, heard[0].Data["url"]));
    }

    [Fact]
    public async Task EventsAreRecordedWithTheirParameters()
    {
        var records = Open("a").Records;
        records.SetProperty("tuning", "standard");
        records.LogEvent("song_play", [new("song_id", "x"), new("tempo", 0.5), new("count", 3)]);
        var record = (await records.ReadAsync(1)).Single();
        Assert.Equal("song_play", record.Name);
        Assert.Equal("""{"song_id":"x","tempo":0.5,"count":3}""", record.Parameters.ToJson());
        Assert.Equal("""{"tuning":"standard"}""", record.Properties.ToJson());
    }
}
