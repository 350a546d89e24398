/*
 * Checks which documents the loader mixin requests for an address and which answer ends up on the
 * page, and also covers the expansion of content macros. Open changes the address in the page's
 * model, the loader asks the page's assets for a document, and TestAssets stores an unresolved
 * promise under the requested path. Answer later resolves that promise, so each test decides the
 * order in which downloads finish.
 */
using Orvo.Remoting.Storage;
using Tirro.Shell;

namespace Pages.Tests;

public sealed class ContentLoaderTests : StageTest
{
    private readonly TestPage _page = new();
    private readonly ContentLoaderMixin _loader = new()
    {
        DefaultUrl = "main.json", ListenToUrl = true,
        LoaderTemplates = [new(new("slow"), """{ "content": ["waiting"] }""")],
    };

    public ContentLoaderTests() => Show([new("Page") { _page, _loader }]);

    /// <summary>
    /// An answer contains its own path as its text, so this tells which request the page shows. It
    /// is empty while there is no content.
    /// </summary>
    private string ShownText => $"{_page.ContentModel.Value.Content?["content"][0].AsText}";

    private void Open(string url)
    {
        _page.ContentModel.Swap(page => page.WithUrl(url));
        Host.Step();
    }

    /// <summary>
    /// Fails if the path was never requested, so it also checks that the loader asked for exactly
    /// this path.
    /// </summary>
    private void Answer(string path)
    {
        _page.Requests[path].Resolve(JsonNode.Object(("content", JsonNode.Array(path))));
        Host.Step();
    }

    [Fact]
    public void LoadsTheDocumentOfAnAddress()
    {
        Assert.Equal(["main.json"], _page.Requests.Keys);
        Answer("main.json");
        Assert.Equal("main.json", ShownText);
        Open("?q=b&a=1");
        // The query is added to the default document with its parameters sorted by name, while
        // fetched_from keeps the address as it was opened.
        Answer("main.json?a=1&q=b");
        Assert.Equal("?q=b&a=1", _page.ContentModel.Value.Content?["fetched_from"].AsText);
        // Reload asks for the same path again, so the old entry has to go before the new request
        // can be seen.
        _page.Requests.Clear();
        _loader.Reload();
        Assert.Equal(["main.json?a=1&q=b"], _page.Requests.Keys);
    }

    [Fact]
    public void RetriesAFailedDownloadWhenThePageReopens()
    {
        _page.Requests["main.json"].Reject(new IOException("Nobody answers."));
        Host.Step();
        // Closing and opening the page starts a second request. It replaces the rejected promise
        // under the same path, and this new one is what Answer resolves.
        _page.Object.Active = false;
        _page.Object.Active = true;
        Answer("main.json");
        Assert.Equal("main.json", ShownText);
    }

    /// <summary>The third request begins after the first answer, while the second is pending.</summary>
    [Fact]
    public void IgnoresALateResponse()
    {
        Open("second");
        Answer("main.json");
        Open("third");
        Answer("third");
        // "second" arrives last but was given up when "third" was opened, so it must not replace
        // the newer page.
        Answer("second");
        Assert.Equal("third", ShownText);
        Assert.Contains(Host.Log,
            static line => line.Text.Contains("fetch of 'second' canceled due to re-fetch from 'third'"));
    }

    [Fact]
    public void ShowsALoadingPageDuringALongWait()
    {
        Answer("main.json");
        Open("slow");
        // The old page stays at first and nothing spins, so a quick answer causes no flicker. The
        // waiting document and the spinner come after a delay, and the answer has to bring the
        // shared counter back to 0.
        Assert.Equal(("main.json", 0), (ShownText, PendingLoadCounter.SpinCount.Value));
        Host.StepUntil(() => ShownText == "waiting");
        Assert.Equal(1, PendingLoadCounter.SpinCount.Value);
        Answer("slow");
        Assert.Equal(("slow", 0), (ShownText, PendingLoadCounter.SpinCount.Value));
    }

    [Fact]
    public void ExpandsMacros()
    {
        var page = JsonNode.Parse(
            """{ "content": ["a", { "macro": "twice" }, { "macro": "none" }, { "macro": "other" }], "rest": 1 }""");
        // The result of "twice" contains another macro, so results are expanded in turn, to "b"
        // and "c". "none" removes its item, and "other", which has no macro, stays as it is.
        Dictionary<string, JsonMacroExpand.Macro> macros = new()
        {
            ["twice"] = static _ => ["b", JsonNode.Object(("macro", "once"))], ["once"] = static _ => ["c"],
            ["none"] = static _ => [],
        };
        Assert.Equal("""{"content":["a","b","c",{"macro":"other"}],"rest":1}""",
            JsonMacroExpand.PerformContentMacroExpansion(page, macros).ToJson());
        // One failing macro cancels the whole expansion: the same page object comes back instead
        // of a half-expanded copy.
        macros["none"] = static _ => throw new FormatException();
        Assert.Same(page, JsonMacroExpand.PerformContentMacroExpansion(page, macros));
        Assert.Contains(Host.Log, static line => line.Text.StartsWith("Cannot expand content macros due to"));
    }

    private sealed class TestPage : Behaviour, IContentView
    {
        public Dictionary<string, Promise<JsonNode>> Requests { get; } = [];

        public IMutableObservable<IContentData> ContentModel { get; } =
            new Observable<IContentData>(new BrowserPageData());

        /// <summary>
        /// A new object on each access, but all of them share the dictionary of the page, so no
        /// request is lost.
        /// </summary>
        public IAssetProvider Assets => new TestAssets(Requests);
    }

    private sealed class TestAssets(Dictionary<string, Promise<JsonNode>> requests) : AssetProviderObject
    {
        public override IAssetProvider Provider => throw new InvalidOperationException();

        /// <summary>
        /// A repeated request replaces the earlier promise for its path, so that one can no longer
        /// be answered through the dictionary.
        /// </summary>
        public override Promise<JsonNode> Json(string path) => requests[path] = new();
    }
}
