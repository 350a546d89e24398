/*
 * Checks how short addresses expand to full links, how lesson addresses resolve, and what happens
 * to an answer that comes too late. The first class calls WrappedUrlRouter.UnwrapUrl on a fixed
 * document, and the second goes through the whole application. The third holds the document back
 * in a promise, changes the address meanwhile and then lets the router continue.
 */
using Orvo.Remoting;
using Tirro.Shell;

namespace Pages.Tests;

public sealed class WrappedUrlTests : StageTest
{
    private static readonly JsonNode Nodes = JsonNode.Parse(
        """{ "first_song": { "link": "karaoke/101/player/?mode=slow&id=1" }, "plain": { "link": "tune/" } }""");

    [Theory]
    [InlineData("plain", "tune/")]
    [InlineData("plain/", "tune/")]
    [InlineData("first_song?id=2&q=a+b", "karaoke/101/player/?mode=slow&id=1&id=2&q=a+b")]
    public void ExpandsAShortAddress(string address, string link) =>
        Assert.Equal(link, WrappedUrlRouter.UnwrapUrl(Nodes, address));

    [Fact]
    public void KeepsAnUnknownAddress()
    {
        // An address without an entry comes back unchanged, query included, and only the log tells
        // of it.
        Assert.Equal("nowhere?a=1", WrappedUrlRouter.UnwrapUrl(Nodes, "nowhere?a=1"));
        Assert.Contains(Host.Log, static line => line.Text.Contains("Can't unwrap url: nowhere?a=1"));
    }
}

public sealed class UnknownLessonTests : ApplicationTest
{
    [Fact]
    public void ALessonOpenedByItsIdCountsForThePath()
    {
        Open("lesson/1-3");
        // The address is completed after opening: "1-3" turns into the collection "module_1_1" and
        // lesson number 3.
        Host.StepUntil(static () => RouterSingleton.CurrentUrl.Contains("collection=module_1_1"));
        Assert.Contains("lesson_number=3", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void AnUnknownLessonKeepsTheCurrentPage()
    {
        Open("settings/");
        var pass = RouterSingleton.PushUrl("lesson/nowhere/");
        // The failure arrives through the promise, so the test waits for its end before it reads
        // the error and the unchanged address.
        Host.WaitUntil(() => !pass.IsPending);
        Assert.IsType<RouteNotFoundException>(pass.Error);
        Assert.Equal("settings/", RouterSingleton.CurrentUrl);
    }
}

public sealed class LateAddressTests : StageTest
{
    [Theory]
    [InlineData(false, null)]
    [InlineData(true, "tune/")]
    public void DropsALateAddressOnceAnotherPageIsOpen(bool isSamePlace, string? opened)
    {
        Destination destination = new();
        SlowContent content = new();
        WrappedUrlRouter router = new() { Assets = content, OnUnwrapRouter = destination };
        Show(new SceneObject("Router") { new RouterSingleton { InternalRouter = destination }, destination });
        RouterSingleton.SetHistory(["plain"], false);
        // The document is still pending, so this call can't open anything yet. The address changes
        // before the document arrives.
        router.Route("plain", null);
        // "plain?scroll=0.5" is still the same place despite its new query, so the link opens.
        // With "home" the answer must be dropped.
        if (isSamePlace)
            RouterSingleton.ReplaceCurrentUrl("plain?scroll=0.5", route: false);
        else
            RouterSingleton.SetHistory(["home"], false);
        content.Document.Resolve(JsonNode.Parse("""{ "plain": { "link": "tune/" } }"""));
        Assert.Equal(opened, destination.Opened);
    }

    /// <summary>
    /// Returns the same open promise for any path, so the test decides when the document arrives.
    /// </summary>
    private sealed class SlowContent() : UrlPrefixAssetProvider("")
    {
        public Promise<JsonNode> Document { get; } = new();

        public override Promise<JsonNode> Json(string path) => Document;
    }

    private sealed class Destination : RouterComponent
    {
        /// <summary>
        /// Stays null until a route arrives, which tells a dropped address from an opened one.
        /// </summary>
        public string? Opened { get; private set; }

        public override Promise Route(string uri, string? path)
        {
            Opened = uri;
            return Promise.Resolved();
        }
    }
}
