/*
 * Walks through the shop as a customer would: list, search, product page, pictures and the way to
 * the browser, also without a network. The constructor puts an interceptor in front of the
 * existing one, so that Answer sees each shop request, records its query and can alter the reply.
 * Tests wait for visible texts through Says or for objects through Shows, because replies take
 * several frames.
 */
using System.Net;

namespace Pages.Tests;

public sealed class ShopPageTests : ApplicationTest
{
    /// <summary>
    /// Marks requests that Answer sends itself. Without it the interceptor would catch them again
    /// and never come to an end.
    /// </summary>
    private const string RepeatedHeader = "Repeated";

    private readonly List<string> _queries = [];
    /// <summary>
    /// An empty Old means that replies aren't altered.
    /// </summary>
    private (string Old, string New) _change = ("", "");

    public ShopPageTests()
    {
        // The earlier interceptor is kept and still handles all other hosts and the marked
        // requests.
        var others = Cloud.Web.Interceptor!;
        Cloud.Web.Interceptor = request =>
            request.RequestUri?.Host != "shop.tirro.example" || request.Headers.Contains(RepeatedHeader)
                ? others(request)
                : Answer(request);
    }

    private bool Shows(string name) => Host.Stage.Scenes.Find(name) is not null;

    private bool Says(string words) => Host.Stage.Scenes.FindAll<TextLabel>().Any(label => label.Text == words);

    [Fact]
    public void BuyingAProductOpensTheBrowser()
    {
        Open("menu/");
        Host.Click("Shop");
        // The text appears before the pictures have loaded, so the wait also covers pending work.
        Host.StepUntil(() => Says("Woven strap") && !Host.HasPendingWork());
        Assert.True(Says("$59") && Says("$69"));
        Assert.True(Host.Find("Sold out").Active);
        Host.Step(30);
        Host.Click("Product card");
        Host.StepUntil(() => Shows("Buy it"));
        Host.Step(30);
        Host.Drag(Host.FindMiddle("Store picture"), Host.FindMiddle("Store picture") - new Vector2(150, 0));
        Host.Step(60);
        // The strip has moved left by 384 units, which is one picture.
        Assert.Equal(384, -Host.Find("Pictures").Rect.Position.X, 0.5);
        Host.Click("Buy it");
        Assert.Equal(["https://tirro.example/shop/soprano"], Host.OpenedUrls);
    }

    [Fact]
    public void PicturesStayWhileTheWindowIsResized()
    {
        Open("shop/");
        Host.StepUntil(() => Says("Woven strap") && !Host.HasPendingWork());
        Host.Step(30);
        // The host now sees nothing as pending, so two frames after the resize a picture that had
        // to load again would be found disabled.
        Host.HasPendingWork = static () => false;
        Host.Resize(500, 892);
        Host.Step(2);
        Assert.DoesNotContain(Host.Stage.Scenes.FindAll<TileImage>(), static picture => !picture.Enabled);
    }

    [Fact]
    public void AProductWithoutAPictureCanBeOpened()
    {
        var others = Cloud.Web.Interceptor!;
        // Layered on top of the constructor's interceptor, so shop queries still pass through
        // Answer while each ".png" gets a 404.
        Cloud.Web.Interceptor = request => request.RequestUri?.AbsolutePath.EndsWith(".png") == true
            ? Task.FromResult<HttpResponseMessage?>(new(HttpStatusCode.NotFound)) : others(request);
        Open("shop/");
        Host.StepUntil(() => Says("Woven strap"));
        Host.Step(60);
        Host.Click("Product card");
        Host.StepUntil(() => Shows("Buy it"));
    }

    [Fact]
    public void EscapesTheSearchText()
    {
        Open("shop/");
        Host.StepUntil(() => Says("Woven strap"));
        Host.Click("search");
        Host.Step();
        const string text = """strap\") { x } {"}""";
        Host.Type(text);
        Host.StepUntil(() => Says("Nothing here by that name"));
        // The last query belongs to the typed text, as opening the page has already sent others.
        // Each backslash and quote gets a backslash of its own, so \" becomes \\\" and can't end
        // the string early, while the braces stay as they are.
        Assert.Contains(""" "strap\\\") { x } {\"}", first: 24)""", _queries[^1]);
        Host.PressKey(Key.Enter);
        Host.Step();
        // Escape only clears the search here. The full list returns and the page stays open.
        Host.PressKey(Key.Escape);
        Host.StepUntil(() => Says("Nylon strings"));
        Assert.Equal("shop/", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void AnOpenPageShowsAChangedPrice()
    {
        Open("shop/product?handle=soprano");
        Host.StepUntil(() => Says("$59"));
        Host.Step(30);
        Host.Drag(Host.FindMiddle("Store picture"), Host.FindMiddle("Store picture") - new Vector2(150, 0));
        Host.Step(60);
        // The price is replaced in the raw reply, so the quotes belong to the pattern. No page is
        // opened after this: the page has to ask again by itself.
        _change = ("\"59.0\"", "\"49.5\"");
        Host.StepQuicklyUntil(() => Says("$49.50"));
        Assert.False(Says("$59"));
        Host.Step();
        // The new price must not reset the picture that the user had moved to.
        Assert.Equal(384, -Host.Find("Pictures").Rect.Position.X, 0.5);
    }

    [Fact]
    public void CanBeRetriedWithoutANetwork()
    {
        Open();
        // The network goes away only after the application has opened, so just the shop request
        // fails.
        Cloud.SimulatesOffline = true;
        RouterSingleton.PushUrl("shop/");
        Host.StepUntil(() => Shows("Try again"));
        Host.Step(30);
        Cloud.SimulatesOffline = false;
        Host.Click("Try again");
        Host.StepUntil(() => Says("Woven strap"));
        Assert.False(Shows("Missing"));
    }

    [Fact]
    public void NeverShowsThePreviousProduct()
    {
        Open("shop/product?handle=soprano");
        Host.StepUntil(() => Says("$59"));
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        Cloud.SimulatesOffline = true;
        RouterSingleton.PushUrl("shop/product?handle=strap");
        Host.StepUntil(() =>
        {
            Host.Step();
            // Checked in each round of the wait and not only at the end, since the old price might
            // show for a few frames before the error appears.
            Assert.False(Says("$59"));
            return Shows("Try again");
        });
    }

    private async Task<HttpResponseMessage?> Answer(HttpRequestMessage request)
    {
        var query = await request.Content!.ReadAsStringAsync();
        _queries.Add(query);
        // Null leaves the request to its usual handling, so without a change the query is only
        // recorded.
        if (_change.Old.Length == 0)
            return null;
        using var client = Cloud.Web.CreateClient();
        client.DefaultRequestHeaders.Add(RepeatedHeader, "yes");
        // The content was already read, so the query is sent again in a new request, and its real
        // reply is altered before the page gets it.
        var answer = await client.PostAsync(request.RequestUri, new StringContent(query));
        return new(HttpStatusCode.OK)
        {
            Content = new StringContent((await answer.Content.ReadAsStringAsync()).Replace(_change.Old, _change.New)),
        };
    }
}
