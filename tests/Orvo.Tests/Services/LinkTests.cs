/*
 * Runs the deeplink and country services against the simulated cloud. The constructor installs an
 * interceptor that notes path and body of a request in _calls and returns null, which leaves the
 * answer to the cloud. Start registers the recipes, initializes the services and waits for the
 * launch link, so launch settings go into its config beforehand. Tests that set their own
 * interceptor replace the recording one, and _calls gets nothing more.
 */
using System.Globalization;
using Backend;
using Modules.Deeplinks;
using Modules.Geo;
using Modules.Init;

namespace Orvo.Tests.Services;

public sealed class LinkTests : CloudTest
{
    private readonly List<string> _calls = [];

    public LinkTests()
    {
        Cloud.Web.Interceptor = async request =>
        {
            var body = request.Content is null ? "" : await request.Content.ReadAsStringAsync();
            // Requests can overlap, and a List does not support concurrent adds.
            lock (_calls)
                _calls.Add(request.RequestUri!.AbsolutePath + " " + body);
            return null;
        };
    }

    /// <summary>
    /// Recipes come before Initialize, because ServiceManager refuses later ones. Waiting for
    /// LaunchUrl too lets a test read it at once.
    /// </summary>
    private Deeplinks Start(DeeplinksConfig config)
    {
        Deeplinks.CreateRecipe();
        config.CreateRecipe();
        ServiceManager.Initialize();
        var service = ServiceManager.Get<Deeplinks>();
        Host.WaitUntil(() => service.IsResolved && !service.Value.LaunchUrl.IsPending);
        return service.Value;
    }

    private static DeeplinksConfig Config =>
        new(CloudHosts.Links, [new("tirro://"), new("login-token/", passAsIs: true)]);

    [Theory]
    [InlineData("tirro://home/", "home/", """/resolve {"link":"home/"}""")]
    [InlineData("login-token/abc", "login-token/abc", null)]
    [InlineData("https://links.tirro.example/to/songs%2Fx", "songs/x", """/resolve {"link":"/to/songs%2Fx"}""")]
    public void ResolvesALinkToARoute(string link, string route, string? call)
    {
        var links = Start(Config with { EditorLaunchUrl = link });
        Assert.Equal((route, route), (links.LaunchUrl.Value, links.Deeplink.Value));
        Assert.Equal(call, _calls.Find(c => c.StartsWith("/resolve")));
        // Cleared so that a repeated link shows up as a new value.
        links.Deeplink.Value = null;
        // The first repetition is a double click, and ignored. The second one opens the page again.
        Host.OpenLink(link);
        Host.Step(150);
        Assert.Null(links.Deeplink.Value);
        Host.OpenLink(link);
        Host.WaitUntil(() => links.Deeplink.Value == route);
    }

    [Fact]
    public void OpensTwoLinksInOrder()
    {
        var links = Start(Config);
        Cloud.Web.Interceptor = async request =>
        {
            // Holding back the first answer would let the second link overtake it if they were
            // handled side by side.
            if ((await request.Content!.ReadAsStringAsync()).Contains("slow"))
                await Task.Delay(100);
            return null;
        };
        List<string?> followed = [];
        links.Deeplink.Subscribe(followed.Add, ObservableSubscription.Cold);
        Host.OpenLink("tirro://slow/");
        Host.OpenLink("tirro://quick/");
        Host.WaitUntil(() => followed.Count == 2);
        Assert.Equal(["slow/", "quick/"], followed);
    }

    /// <summary>
    /// The code 4711 comes as a plain query, as an escaped query and as a path segment. The mask
    /// keeps the escaping of the link, hence code%3D***.
    /// </summary>
    [Theory]
    [InlineData("account/resetPassword?code=4711", "account/resetPassword?code=4711", "code=***")]
    [InlineData("to/account%2FresetPassword%3Fcode%3D4711", "account/resetPassword?code=4711", "code%3D***")]
    [InlineData("to/login-token%2F4711", "login-token/4711", "login-token%2F***")]
    public void NeverLogsOrTracksTheCodeOfALink(string link, string route, string tracked)
    {
        var links = Start(Config with { EditorLaunchUrl = $"https://{CloudHosts.Links}/{link}" });
        // The route still carries the code; the masking applies to the log and the tracking.
        Assert.Equal(route, links.Deeplink.Value);
        Host.WaitUntil(() => _calls.Exists(c => c.StartsWith("/track")));
        Assert.Contains(tracked, _calls.Find(c => c.StartsWith("/track")));
        Assert.Contains(Host.Log, l => l.Text.Contains(tracked));
        Assert.DoesNotContain(Host.Log, l => l.Text.Contains("4711"));
    }

    /// <summary>
    /// The link is escaped twice: home%252F becomes home%2F, then home/, and the remaining
    /// parameters are appended. Without a link the launch URL stays null, and the parameters go to
    /// idle/.
    /// </summary>
    [Theory]
    [InlineData("link=home%252F&utm_source=x", "home/?utm_source=x", "home/?utm_source=x")]
    [InlineData("utm_source=a%20b&utm_medium=organic", null, "idle/?utm_source=a+b&utm_medium=organic")]
    [InlineData("", "", null)]
    public void ReadsTheLinkOfTheInstallReferrer(string referrer, string? launch, string? route)
    {
        var links = Start(Config with { EditorInstallReferrer = referrer });
        Assert.Equal((launch, route), (links.LaunchUrl.Value, links.Deeplink.Value));
    }

    /// <summary>The service recognises a device by its properties, in any order.</summary>
    [Fact]
    public void OpensALinkClickedBeforeTheInstallation()
    {
        string? asked = null;
        Cloud.Web.Interceptor = async request =>
        {
            if (request.RequestUri!.AbsolutePath != "/check")
                return null;
            asked = await request.Content!.ReadAsStringAsync();
            var device = Deeplinks.FingerprintOf(new Dictionary<string, string>
            {
                ["zone"] = $"{Host.Stage.Clock.Zone.BaseUtcOffset.TotalMinutes}", ["system"] = DeviceInfo.SystemName,
                ["language"] = CultureInfo.CurrentUICulture.TwoLetterISOLanguageName,
            });
            // The entry of another device comes first, so taking the first link would open home/
            // instead of songs/x.
            var links = JsonNode.Object(("another", "to/home%2F"), (device, "to/songs%2Fx"));
            return new() { Content = new StringContent(JsonNode.Object(("links", links)).ToJson()) };
        };
        var links = Start(Config with { EditorForceFirstLaunch = true });
        Assert.Equal(("{}", "songs/x"), (asked, links.Deeplink.Value));
    }

    [Fact]
    public void CreatesALinkToShareIfThereIsANetwork()
    {
        var links = Start(Config);
        Assert.StartsWith("tirro://to/", Wait(links.CreateLink("songs/x", "")));
        Cloud.SimulatesOffline = true;
        // Without a network the result is null, not an exception.
        Assert.Null(Wait(links.CreateLink("songs/x", "")));
    }

    [Fact]
    public void RequestsTheCountryOnce()
    {
        Geo.CreateRecipe();
        ServiceManager.Initialize();
        Cloud.SimulatesOffline = true;
        var (failed, alsoFailed) = (Geo.GetCountryAsync(), Geo.GetCountryAsync());
        Host.WaitUntil(() => failed.IsCompleted && alsoFailed.IsCompleted);
        // Both callers see the failure, and it must not be kept: the next calls have to succeed.
        Assert.All([failed, alsoFailed], t => Assert.Contains("no network", t.Exception?.ToString()));
        Cloud.SimulatesOffline = false;
        var (first, second) = (Geo.GetCountryAsync(), Geo.GetCountryAsync());
        Assert.Equal(Wait(first), Wait(second));
        Assert.Equal(2, Wait(Geo.GetCountryAsync()).Length);
        // Two simultaneous calls and a later one share a single request. The offline attempts
        // never reached the interceptor.
        Assert.Single(_calls);
    }
}
