/*
 * Checks how short addresses are turned into the links they stand for, and what happens to the
 * current address when that fails or comes too late. The first class calls the unwrapping directly
 * with a small document of nodes. The second opens lessons in the whole application, and the third
 * runs a router whose document must first be loaded from a test server.
 */
using Orvo.Remoting;
using Tirro.Browser;

namespace Pages.Tests.Browser;

public sealed class WrappedUrlTests : StageTest
{
    private static readonly JsonNode Nodes = JsonNode.Parse(
        """{ "first_song": { "link": "karaoke/101/player/?mode=slow&id=1" }, "plain": { "link": "tune/" } }""");

    /// <summary>
    /// A slash at the end makes no difference. The address's own query is added behind that of the
    /// link, so id can occur twice, and joined by &amp; because the link has a question mark
    /// already.
    /// </summary>
    [Theory]
    [InlineData("plain", "tune/")]
    [InlineData("plain/", "tune/")]
    [InlineData("first_song?id=2&q=a+b", "karaoke/101/player/?mode=slow&id=1&id=2&q=a+b")]
    public void AShortAddressStandsForALink(string address, string link) =>
        Assert.Equal(link, WrappedUrlRouter.UnwrapUrl(Nodes, address));

    [Fact]
    public void AnUnknownOneStaysAsItIs()
    {
        Assert.Equal("nowhere?a=1", WrappedUrlRouter.UnwrapUrl(Nodes, "nowhere?a=1"));
        Assert.Contains(Host.Log, static line => line.Text.Contains("Can't unwrap url: nowhere?a=1"));
    }
}

public sealed class UnknownLessonTests : ApplicationTest
{
    [Fact]
    public void ALessonThatIsOpenedByItsNameCountsOnThePath()
    {
        Open("lesson/1-3");
        // The name "1-3" is replaced by an address with collection and lesson number, which takes
        // some frames to appear.
        Host.StepUntil(static () => RouterSingleton.CurrentUrl.Contains("collection=module_1_1"));
        Assert.Contains("lesson_number=3", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void ALessonThatNobodyKnowsLeavesThePageAsItIs()
    {
        Open("settings/");
        var pass = RouterSingleton.PushUrl("lesson/nowhere/");
        // The search ends in a rejection, and only then is it certain that the address was left
        // alone.
        Host.WaitUntil(() => !pass.IsPending);
        Assert.IsType<RouteNotFoundException>(pass.Error);
        Assert.Equal("settings/", RouterSingleton.CurrentUrl);
    }
}

public sealed class LateAddressTests : ContentTest
{
    [Theory]
    [InlineData("lesson/plain", "tune/")]
    [InlineData("home/", null)]
    public void WhoeverGoesElsewhereBeforeAnAddressIsFoundStaysThere(string present, string? opened)
    {
        Serve("activity_nodes.json", """{ "plain": { "link": "tune/" } }"""u8.ToArray());
        Destination destination = new();
        WrappedUrlRouter router = new()
        {
            Assets = new UrlPrefixAssetProvider(Address), OnUnwrapRouter = destination,
        };
        RouterSingleton.SetHistory(["lesson/plain"], false);
        router.Route("plain", null);
        // Changes the current address while the document is still on its way. If it is
        // "lesson/plain" as before, the link is opened; at "home/" the late answer is dropped and
        // the destination hears nothing.
        RouterSingleton.SetHistory([present], false);
        // The document is there for whoever asks after it.
        Wait(router.Assets.Json("activity_nodes.json"));
        // Gives the router's own continuation time to run, without which the null case would pass
        // too early.
        Host.Step(5);
        Assert.Equal(opened, destination.Opened);
    }

    private sealed class Destination : RouterComponent
    {
        public string? Opened { get; private set; }

        public override Promise Route(string uri, string? path)
        {
            Opened = uri;
            return Promise.Resolved();
        }
    }
}
