using System.Text.RegularExpressions;
using System.Web;

namespace Tirro.Shell;

/// <summary>One level of the current URL, with its label and a link to it.</summary>
public readonly record struct Breadcrumb(string SegmentLabel, string? Link);

/// <summary>The URL of the current page, with the links to the levels above it.</summary>
/// <param name="LastHeading">The label of the URL's last segment.</param>
public sealed record BreadcrumbsViewModel(string Url, IReadOnlyList<Breadcrumb> Crumbs, string LastHeading)
{
    public BreadcrumbsViewModel() : this("", [], "") { }
}

/// <summary>Shows where the learner is, by the URL, and a button that leads one level up, or back if the URL asks for
/// that.</summary>
public sealed partial class Breadcrumbs : ViewModelComponent<BreadcrumbsViewModel>
{
    private readonly Dictionary<string, string> _headings = [];
    private bool _usesBackButton;
    private bool _areButtonsHidden;

    public SceneObject? UpButton { get; init; }

    /// <summary>Replaces <see cref="UpButton"/> on pages without a level above them.</summary>
    public SceneObject? TopButton { get; init; }

    public SceneObject? BackButton { get; init; }

    /// <summary>Replaces the buttons while something loads. Without one they stay.</summary>
    public SceneObject? Spinner { get; init; }

    /// <summary>Matches the URLs of pages that lead up to <see cref="HomeLink"/> if there is no level above
    /// them.</summary>
    public string ShowHomeLinkForUrlRegex { get; init; } = "";

    /// <summary>Matches URLs that leave the buttons as they are.</summary>
    public string DontShowLinkForUrlRegex { get; init; } = "https";

    /// <summary>Further patterns of URLs that leave the buttons as they are.</summary>
    public IReadOnlyList<string> DontShowOnBreadcrumbsLinkBlacklist { get; init; } = ["video", "karaoke", "practice"];

    /// <summary>Matches segments whose own text isn't fit to be read. They keep the first heading that they
    /// had.</summary>
    public string TryToMaintainHeadingForUrlRegex { get; init; } = "velmora";

    public string HomeLink { get; init; } = "home/";

    /// <summary>The URL one level up, nearer to the home page, or null if there is none.</summary>
    public string? LevelDownLink
    {
        get;
        private set
        {
            field = value;
            UpdateButtonImage(PendingLoadCounter.SpinCount.Value);
        }
    }

    /// <summary>Builds the breadcrumbs from a URL, or from the path in its "breadcrumbs" parameter.</summary>
    public void SetFromUrl(string url)
    {
        var parsed = Url.Parse(url) with { Anchor = null };
        var path = parsed.GetQueryFirstParameter("breadcrumbs") ?? parsed.ToString();
        var segments = path.Split('/');
        List<Breadcrumb> crumbs = [];
        var label = "";
        for (var i = 0; i < segments.Length; i++)
        {
            label = UrlSegmentToLabel(segments[i]);
            if (label.Length == 0)
                continue;
            label = TryConvertVelmoraLabel(segments[i], label);
            crumbs.Add(new(HttpUtility.UrlDecode(label), string.Join('/', segments[..(i + 1)])));
        }

        if (crumbs.Count == 0)
            return;
        SetValue(new(path, [new(crumbs[^1].SegmentLabel, crumbs.ElementAtOrDefault(crumbs.Count - 2).Link)], label));
    }

    /// <summary>Goes back to the page from which the learner came. If that is another page of the same level, or if
    /// there is none, goes one level up instead, and replaces the current page.</summary>
    public void NavigateDown()
    {
        if (LevelDownLink is not { } link)
            return;
        var previous = RouterSingleton.PreviousUrl?.Split('?')[0];
        if (previous is null || (previous.StartsWith(link + "/", StringComparison.Ordinal) && previous != link + "/"))
            RouterSingleton.Redirect(link);
        else
            RouterSingleton.GoBack();
    }

    /// <summary>The segment's "heading" parameter, or its words: "Module 1 2" for "module_1_2.json".</summary>
    public static string UrlSegmentToLabel(string urlSegment) =>
        Url.Parse(urlSegment).GetQueryFirstParameter("heading")
        ?? FirstLetters.Replace(
            Extension.Replace(urlSegment.Split('?')[0], "").Replace('_', ' '),
            static letter => letter.Value.ToUpperInvariant());

    /// <summary>Returns the heading that a segment had at first, if <see cref="TryToMaintainHeadingForUrlRegex"/>
    /// matches it, and else the label.</summary>
    public string TryConvertVelmoraLabel(string urlSegment, string label)
    {
        if (!Matches(urlSegment, TryToMaintainHeadingForUrlRegex))
            return label;
        var key = urlSegment.Split('?')[0];
        if (_headings.TryGetValue(key, out var heading))
            return heading;
        if (!Matches(label, TryToMaintainHeadingForUrlRegex))
            _headings[key] = label;
        return label;
    }

    /// <summary>Finds the URL one level up, and which button leads there.</summary>
    public void CreateBreadcrumbs(BreadcrumbsViewModel model)
    {
        if (DontShowOnBreadcrumbsLinkBlacklist.Append(DontShowLinkForUrlRegex)
            .Any(pattern => Matches(model.Url, pattern)))
        {
            return;
        }

        var currentUrl = Url.Parse(RouterSingleton.CurrentUrl);
        _usesBackButton = currentUrl.QueryContains("navigate_back");
        _areButtonsHidden = currentUrl.QueryContains("hide_navigation");
        LevelDownLink = model.Crumbs.LastOrDefault(static crumb => !string.IsNullOrEmpty(crumb.Link)).Link
            ?? (Matches(model.Url, ShowHomeLinkForUrlRegex) ? HomeLink : null);
    }

    /// <summary>Shows the button that suits the page, or the spinner while something loads.</summary>
    public void UpdateButtonImage(int spinCount)
    {
        Spinner?.Active = spinCount > 0;
        if (_areButtonsHidden || Spinner is { Active: true })
        {
            SetNavigationButtonsState(false, false, false);
        }
        else
        {
            SetNavigationButtonsState(
                !_usesBackButton && LevelDownLink is not null, !_usesBackButton && LevelDownLink is null,
                _usesBackButton);
        }
    }

    public void SetNavigationButtonsState(bool showUp, bool showTop, bool showBack)
    {
        UpButton?.Active = showUp;
        TopButton?.Active = showTop;
        BackButton?.Active = showBack;
    }

    protected override BreadcrumbsViewModel GetDefaultValue() => new();

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(PendingLoadCounter.SpinCount, UpdateButtonImage);
    }

    protected override void ModelDidUpdate(BreadcrumbsViewModel newValue)
    {
        base.ModelDidUpdate(newValue);
        CreateBreadcrumbs(newValue);
    }

    /// <summary>Matches without a regular expression where the pattern is a plain word, as most are.</summary>
    private static bool Matches(string text, string pattern) => pattern.All(char.IsAsciiLetterOrDigit)
        ? text.Contains(pattern, StringComparison.OrdinalIgnoreCase)
        : Regex.IsMatch(text, pattern, RegexOptions.IgnoreCase);

    [GeneratedRegex(@"\.[^.]+$")]
    private static partial Regex Extension { get; }

    [GeneratedRegex(@"\b[a-zA-Z]")]
    private static partial Regex FirstLetters { get; }
}
