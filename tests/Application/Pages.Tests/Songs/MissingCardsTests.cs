/*
 * Lets the songs page fail to load in two ways, by a refused connection and by a catalogue with
 * invalid content, and then recovers through "Try again". Each test installs an interceptor for
 * web requests before the application opens, waits for the button, ends the failure and clicks.
 */
using System.Net;

namespace Pages.Tests;

/// <summary>The songs page while the catalogue can't be loaded.</summary>
public sealed class MissingCardsTests : ApplicationTest
{
    private bool Shows(string name) => Host.Stage.Scenes.Find(name) is not null;

    [Fact]
    public void CanBeRetriedIfCardsFailToLoad()
    {
        Cloud.Web.Interceptor = static request => request.RequestUri?.Host.StartsWith("content") == true
            ? throw new HttpRequestException("refused")
            : Task.FromResult<HttpResponseMessage?>(null);
        Open();
        RouterSingleton.PushUrl("play/");
        Host.StepUntil(() => Shows("Try again"));
        Host.Step(60);
        Cloud.Web.Interceptor = null;
        Host.Click("Try again");
        Host.StepUntil(() => Shows("Song card") && Shows("Hawaiian"));
        Assert.False(Shows("Missing"));
    }

    /// <summary>The catalogue can be downloaded, but is invalid until it is corrected on the server.</summary>
    [Fact]
    public void FetchesAnInvalidCatalogueAgain()
    {
        // The interceptor already in place is kept to answer the other requests. The one below
        // reads isMended at each request, so setting it later changes the answer without
        // installing another.
        var (isMended, others) = (false, Cloud.Web.Interceptor!);
        // Renaming the field throughout leaves readable JSON, so the download succeeds and the
        // failure comes from the content.
        var invalidCatalogue = File.ReadAllText(Path.Combine(Folders.Packaged, "songs", "catalogue.json"))
            .Replace("primaryArtist", "nobody");
        Cloud.Web.Interceptor = request => isMended || request.RequestUri?.AbsolutePath != "/songs/catalogue.json"
            ? others(request)
            : Task.FromResult<HttpResponseMessage?>(
                new(HttpStatusCode.OK) { Content = new StringContent(invalidCatalogue) });
        Open("play/");
        Host.StepUntil(() => Shows("Try again"));
        isMended = true;
        Host.Click("Try again");
        Host.StepUntil(() => Shows("Song card"));
    }
}
