/*
 * Covers the way from the splash screen to the main scene, and small helpers used along it. The
 * first two tests begin the real start, let the cloud be offline or its web answers be replaced,
 * and step the host until the connection state changes. The others call the hash, link and staging
 * helpers directly and mostly need no start.
 */
using Backend;
using Modules.Init;
using Orvo.Remoting;
using Tirro.Splash;
using Tirro.UI;

namespace Tirro.Tests;

public sealed class StartupTests : CloudTest
{
    private string Status =>
        Host.Stage.Scenes.FindAll<TextLabel>().FirstOrDefault(
            static label => label.Text.StartsWith("Getting ready (", StringComparison.Ordinal))?.Text ?? "";

    private bool IsLoaded(string scene) => Host.Stage.Scenes.Loaded.Any(s => s.Name == scene);

    [Fact]
    public void TheSplashScreenWaitsForTheNetwork()
    {
        Cloud.SimulatesOffline = true;
        Startup.Begin(Host.Stage, Cloud);
        // Gives the splash screen six seconds on the stage's clock, enough for its status to
        // appear, before checking that the main scene is held back.
        Host.StepUntil(() => Host.Stage.Clock.Time >= 6);
        Assert.NotEmpty(Status);
        Assert.False(IsLoaded("Main"));
        Assert.False(NetConnectivity.IsConnectionAvailable);
        Cloud.SimulatesOffline = false;
        Host.StepUntil(() => IsLoaded("Main") && !IsLoaded("Splash"));
        Assert.Equal((true, false), (IsLoaded("Main"), IsLoaded("Splash")));
        Assert.True(NetConnectivity.IsConnectionAvailable);
        Assert.Equal(DeviceType.Phone, DeviceManager.DeviceTypePromise.Value);
    }

    [Fact]
    public void ACaptivePortalDoesNotCountAsANetwork()
    {
        List<string> hosts = [];
        Cloud.Web.Interceptor = request =>
        {
            lock (hosts)
                hosts.Add(request.RequestUri!.Host);
            // Null lets a request through. Check 3 passes only after more than six requests, so
            // the whole first round gets the log-in page.
            var isKnown = request.RequestUri.Host == "check-3.tirro.example" && hosts.Count > 6;
            return Task.FromResult(
                isKnown ? null : new HttpResponseMessage { Content = new StringContent("Please log in.") });
        };
        Startup.Begin(Host.Stage, Cloud);
        Host.StepQuicklyUntil(() => NetConnectivity.IsConnectionAvailable);
        Host.StepQuicklyUntil(() => Checks().Count > 9);
        // Round one tries 1 to 6 in vain, round two succeeds at 3, and the next check begins with
        // 3, the address that last worked.
        Assert.Equal([1, 2, 3, 4, 5, 6, 1, 2, 3, 3], Checks()[..10]);

        List<int> Checks()
        {
            lock (hosts)
            {
                return [.. hosts.Where(static host => host.StartsWith("check-", StringComparison.Ordinal))
                    .Select(static host => host["check-".Length] - '0')];
            }
        }
    }

    /// <summary>
    /// The numbers are fixed because .NET's own string hash differs from process to process and
    /// couldn't be compared between devices.
    /// </summary>
    [Theory]
    [InlineData("abc", 1099313834)]
    [InlineData("", 371857150)]
    public void HashesErrorsTheSameOnEveryDevice(string text, int number) =>
        Assert.Equal(number, TirroSplashController.ComputeHash(text));

    [Fact]
    public void RemovesTheLongestMatchingPrefixOfALink()
    {
        DeeplinkConfiguration links = new(["app/", "app/x/"], ["app/s/"], "");
        // "app/x/y" becomes "y" and not "x/y", as the longer prefix wins. Slashes left at the
        // front are removed too, with or without a prefix.
        Assert.Equal(["y", "z", "other", ""], new[] { "app/x/y", "app//z", "/other", "" }.Select(links.RemovePrefix));
        Assert.Equal((true, false), (links.IsUrlShortened("app/s/1"), links.HasPrefix("other")));
    }

    [Fact]
    public void AStagingBuildReplacesAddressesAndShowsAWarning()
    {
        Show(Tags.Staging());
        StagingUrlReplacement[] domains =
            [new("https://a/", "no", false), new("https://a/", "http://b/"), new("https://", "no")];
        // The first entry is switched off and the third is a shorter match, so the second one
        // applies.
        Assert.Equal("http://b/x", new StagingConfiguration(true, domains).PerformPrefixReplacement("https://a/x"));
        Assert.Equal("https://a/x", new StagingConfiguration(false, domains).PerformPrefixReplacement("https://a/x"));
        Assert.True(Host.Stage.Scenes.Find("Warning")!.ActiveInTree);
    }
}
