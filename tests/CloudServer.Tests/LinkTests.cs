/*
 * Follows a shared link all the way round: a device has it generated, a browser loads its page,
 * and the application resolves the address found there back to the playlist.
 */
using System.Text.RegularExpressions;
using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

public sealed class LinkTests : DevicesTest
{
    [Fact]
    public async Task ASharedLinkOpensTheApplicationFromABrowser()
    {
        using var device = Open("a").Web.CreateClient(TimeSpan.FromSeconds(10));
        // The quote, ampersand and comma would break the link if one of the steps through JSON,
        // address and HTML didn't escape them.
        var link = await Ask("generate", "url", "play/playlist?c=a\"b&songs=1,2", "link");
        using HttpClient browser = new();
        var page = await browser.GetStringAsync(link);
        var opened = Regex.Match(page, "href=\"(tirro://[^\"]*)\"").Groups[1].Value;
        // The application resolves the link without a network.
        Place.Rest();
        Assert.Equal(
            "play/playlist?c=a\"b&songs=1,2", await Ask("resolve", "link", opened[CloudLinks.Scheme.Length..], "url"));

        // Posts one named value as JSON and returns the named field of the answer.
        async Task<string> Ask(string what, string name, string value, string answer)
        {
            using StringContent question = new(JsonNode.Object((name, value)).ToJson());
            using var answered = await device.PostAsync($"https://{CloudHosts.Links}/{what}", question);
            return JsonNode.Parse(await answered.Content.ReadAsStringAsync())[answer].AsText;
        }
    }

    protected override TestCloudLocation Prepare() => new RunningServer(Folder);
}
