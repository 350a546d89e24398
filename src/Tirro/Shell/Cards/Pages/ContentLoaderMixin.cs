using System.Text.RegularExpressions;
using Modules.Init;
using Orvo.Core.User;
using Orvo.Remoting.Storage;

namespace Tirro.Shell;

using Orvo.Core;

/// <summary>A document that is shown while a page whose path matches takes long to load.</summary>
public readonly record struct LoaderTemplates(Regex Pattern, string Replacement);

/// <summary>Loads a page's document, which is JSON with a list of items, whenever its URL changes. A document that
/// arrives after a later one is dropped.</summary>
public class ContentLoaderMixin : ViewModelComponent<IContentData>
{
    private static readonly TimeSpan LongLoadDelay = TimeSpan.FromMilliseconds(200);

    /// <summary>The loads that still run, in the order of their requests.</summary>
    private readonly List<PageLoad> _loads = [];

    private IContentView? _contentView;
    private IObservable<string?>? _currentUrl;
    private string? _previousFetchUrl;

    /// <summary>The requested URL until the model has it, while that still has the one of the last visit.</summary>
    private string? _openingUrl;

    /// <summary>The document that is loaded if the URL is empty.</summary>
    public string DefaultUrl { get; set; } = "";

    /// <summary>Raised with each loaded document, before the page shows it.</summary>
    public SceneEvent<JsonNode> OnContentFetched { get; } = new();

    /// <summary>Raised when the requested page couldn't be loaded.</summary>
    public SceneEvent OnFetchFailed { get; } = new();

    public IReadOnlyList<LoaderTemplates> LoaderTemplates { get; init; } = [];

    /// <summary>Whether the page is also loaded when the model's URL changes by itself.</summary>
    public bool ListenToUrl { get; init; }

    public IContentView ContentView => _contentView ??= Object.Get<IContentView>()
        ?? throw new InvalidOperationException($"{Object.Name} has no content page to load.");

    public IAssetProvider Assets => ContentView.Assets;

    public BrowserScroller? BrowserScroller => Object.GetBelow<BrowserScroller>(withInactive: true);

    public void Load(Url url) => Load(url.ToString());

    /// <summary>Loads and shows the page at a URL, or at <see cref="DefaultUrl"/> if it is null.</summary>
    public void Load(string? url)
    {
        url ??= DefaultUrl;
        _openingUrl = url;
        ServiceManager.DependOn<UsageModel>(typeof(App)).Then(_ =>
        {
            Swap(page => page.WithUrl(url), () => _openingUrl = null);
            PerformFetchIntoViewModel(url, force: false);
        });
    }

    /// <summary>Loads the page again, even if its URL is the same.</summary>
    public void Reload()
    {
        if ((_openingUrl ?? Value?.Url) is { } url)
            PerformFetchIntoViewModel(url, force: true);
    }

    /// <summary>Loads the main page again. Its "fetched_from" is then empty.</summary>
    public void ReloadMainPage() => PerformFetchIntoViewModel("", force: true, keepEmpty: true);

    /// <summary>Scrolls to a position from 1, the top, to 0, the end.</summary>
    public void ScrollToPosition(float position) => BrowserScroller?.ScrollToPos(position, 0.3f, 0.01f);

    protected virtual Promise<JsonNode> Fetch(string path)
    {
        var url = Url.Parse(path);
        return Assets.Json((url.Path.Length == 0 ? url with { Path = DefaultUrl } : url).ToString());
    }

    /// <summary>Creates the model on demand, since a URL may come before the page has woken.</summary>
    protected override void CreateModelIfNotSet()
    {
        if (!HasModel)
            Model = ContentView.ContentModel;
    }

    protected override void WakeStep() => CreateModelIfNotSet();

    protected override void EnableStep()
    {
        base.EnableStep();
        if (!ListenToUrl)
            return;
        _currentUrl ??= Observable?.Cursor(static page => page?.Url);
        SubscribeUntilDisable(_currentUrl, UrlDidUpdate);
    }

    private void UrlDidUpdate(string? url)
    {
        if (_openingUrl is null)
            PerformFetchIntoViewModel(url, force: false);
    }

    private void PerformFetchIntoViewModel(string? path, bool force, bool keepEmpty = false)
    {
        if (string.IsNullOrEmpty(path) && !keepEmpty)
            path = DefaultUrl;
        if (!force && path == _previousFetchUrl)
            return;
        _previousFetchUrl = path;
        PerformFetchIntoViewModel(path ?? "").LogErrors();
    }

    private async Task PerformFetchIntoViewModel(string path)
    {
        PageLoad load = new(path, Fetch(path));
        _loads.Add(load);
        ShowSpinnerForLongLoads(load).LogErrors();
        foreach (var template in LoaderTemplates.Where(template => template.Pattern.IsMatch(path)))
            ShowLoaderForLongLoads(template.Replacement, load).LogErrors();
        try
        {
            var page = await load.Document;
            if (load.HasEnded)
                return;
            OnContentFetched.Raise(page);
            page["fetched_from"] = path;
            if (Exists)
                Swap(model => model.WithContent(page));
        }
        catch (Exception error)
        {
            if (load.HasEnded)
                return;
            // The next request for this page has to try again.
            if (_previousFetchUrl == path)
            {
                _previousFetchUrl = null;
                OnFetchFailed.Raise();
            }

            if (load.Document.Error is null)
                throw;
            // A missing page is no fault of the program, so the stack trace is left out.
            Log.Warning($"[Browser] {path} can't be loaded: {error.Message}");
        }
        finally
        {
            End(load);
        }
    }

    /// <summary>Ends a load, and all that were requested before it: their documents are dropped when they
    /// arrive.</summary>
    private void End(PageLoad load)
    {
        while (!load.HasEnded)
        {
            var first = _loads[0];
            _loads.RemoveAt(0);
            first.End();
            if (first != load)
            {
                Log.Warning($"{GetType()} {(Exists ? Object.Name : "")}: fetch of '{first.Path}' canceled due to "
                    + $"re-fetch from '{load.Path}'");
            }
        }
    }

    private async Task ShowLoaderForLongLoads(string replacement, PageLoad load)
    {
        await Task.Delay(LongLoadDelay, Stage.Running.Clock.Provider);
        if (load.IsPending && Exists)
            Swap(page => page.WithContent(JsonNode.Parse(replacement)));
    }

    private static async Task ShowSpinnerForLongLoads(PageLoad load)
    {
        await Task.Delay(LongLoadDelay, Stage.Running.Clock.Provider);
        if (load.IsPending)
            load.ShowSpinner();
    }

    private sealed class PageLoad(string path, Promise<JsonNode> document)
    {
        private bool _hasSpinner;

        public string Path => path;

        public Promise<JsonNode> Document => document;

        /// <summary>Whether this load or a later one has ended.</summary>
        public bool HasEnded { get; private set; }

        public bool IsPending => !HasEnded && document.IsPending;

        public void ShowSpinner()
        {
            _hasSpinner = true;
            PendingLoadCounter.PushSpinner();
        }

        public void End()
        {
            HasEnded = true;
            if (_hasSpinner)
                PendingLoadCounter.PopSpinner();
        }
    }
}
