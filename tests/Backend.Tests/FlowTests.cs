/*
 * Sends triggers through the cloud's web client and follows them from flows.json to the effects in
 * the signed-in user's node. The listener on "effects" is attached before the first request, and
 * the local function Post builds each one. Accepted events must queue their effects in order,
 * while an unknown event, a wrong token and a malformed request must add none.
 */
using System.Net;

namespace Backend.Tests;

public class FlowTests : DevicesTest
{
    [Fact]
    public async Task AnEventQueuesItsEffectsForTheUser()
    {
        // Options names this folder as ContentFolder, so the flows are in place before SignedIn
        // opens the device.
        Directory.CreateDirectory(Path.Combine(Folder, "content"));
        File.WriteAllText(Path.Combine(Folder, "content", "flows.json"), """
            {
              "song_play{\"song\":3}": { "public": true, "effects": [
                { "type": "Toast", "environment": { "message": "Well played!" } },
                { "type": "PingDevice", "environment": {}, "callback": "asked" } ] },
              "asked": { "steps": { "more": [ { "type": "OpenUrl", "environment": { "url": "learn/" } } ] } }
            }
            """);
        var cloud = await SignedIn("a");
        using var client = cloud.Web.CreateClient();
        var table = await client.GetStringAsync("https://flows.tirro.example/flows/triggers?app-id=tirro");
        // The table lists both events but leaves out their effects and steps.
        Assert.Equal("""{"song_play{\"song\":3}":{"public":true},"asked":{}}""", table);

        var user = cloud.Workflows.Root.Child($"tirro/users/{cloud.Accounts.CurrentUser!.Uid}/mutable");
        List<string?> heard = [];
        // The handler may run on another thread, so the list is locked while it grows.
        user.Child("effects").ChildAdded += e => { lock (heard) heard.Add(e.Snapshot!.Child("type").Value as string); };
        var token = await cloud.Accounts.GetTokenAsync();
        Assert.Equal(HttpStatusCode.OK, await Post("""{"event":"song_play{\"song\":3}","environment":{}}""", token));
        // The value of "_pc" picks the steps called "more", which give the third effect, OpenUrl.
        Assert.Equal(HttpStatusCode.OK, await Post("""{"event":"asked","environment":{"_pc":"more"}}""", token));
        // An unknown event is answered with OK as well, but queues nothing.
        Assert.Equal(HttpStatusCode.OK, await Post("""{"event":"unknown","environment":{}}""", token));
        Assert.Equal(HttpStatusCode.Unauthorized, await Post("""{"event":"asked","environment":{}}""", "a guess"));
        Assert.Equal(HttpStatusCode.BadRequest, await Post("""{"event":"asked"}""", token, app: "a/users/b"));
        await Until(() => heard.Count == 3);
        Assert.Equal(["Toast", "PingDevice", "OpenUrl"], heard);
        Assert.Equal("main", (await user.Child("current-state").GetValueAsync()).Value);

        async Task<HttpStatusCode> Post(string trigger, string identity, string app = "tirro")
        {
            var body = $$"""{"triggers":{"x1":{{trigger}}},"token":"{{identity}}"}""";
            var address = $"https://flows.tirro.example/trigger?app-id={Uri.EscapeDataString(app)}";
            return (await client.PostAsync(address, new StringContent(body))).StatusCode;
        }
    }
}
