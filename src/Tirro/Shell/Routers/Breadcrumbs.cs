using System.Text.RegularExpressions;
using System.Web;

namespace Tirro.Shell;

/// <summary>A place on the way to the present one.</summary>
public readonly record struct Breadcrumb(string SegmentLabel, string? Link);

public sealed record BreadcrumbsViewModel(string Url, IReadOnlyList<Breadcrumb> Crumbs, string LastHeading)
{
    public BreadcrumbsViewModel() : this("", [], "") { }
}

/// <summary>Tells from the address where the learner is, and offers one way up, or back where the address asks for
/// it.</summary>
public sealed partial class Breadcrumbs : ViewModelComponent<BreadcrumbsViewModel>
{
    private readonly Dictionary<string, string> _headings = [];
    private bool _useBackButton;
    private bool _hideBreadcrumbs;

    public SceneObject? UpButton { get; init; }

    /// <summary>In its place where nothing lies above.</summary>
    public SceneObject? TopButton { get; init; }

    public SceneObject? BackButton { get; init; }

    /// <summary>Takes the place of the buttons while something loads. Without one they stay, for a page may be long in
    /// coming.</summary>
    public SceneObject? Spinner { get; init; }

    public string ShowHomeLinkForUrlRegex { get; init; } = "";

    public string DontShowLinkForUrlRegex { get; init; } = "https";

    public IReadOnlyList<string> DontShowOnBreadcrumbsLinkBlacklist { get; init; } = ["video", "karaoke", "practice"];

    /// <summary>Parts of addresses that nobody can read keep the first heading that they came with.</summary>
    public string TryToMaintainHeadingForUrlRegex { get; init; } = "velmora";

    public string HomeLink { get; init; } = "home/";

    public string? LevelDownLink
    {
        get;
        private set
        {
            field = value;
            UpdateButtonImage(PendingLoadCounter.SpinCount.Value);
        }
    }

    /// <summary>The address may bring another path, to be shown in place of its own.</summary>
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

    /// <summary>Whoever came from there finds it as it was.</summary>
    public void NavigateDown()
    {
        if (LevelDownLink is not { } link)
            return;
        if (RouterSingleton.PreviousUrl?.Split('?')[0].TrimEnd('/') == link.Split('?')[0].TrimEnd('/'))
            RouterSingleton.GoBack();
        else
            RouterSingleton.PushUrl(link);
    }

    /// <summary>"module_1_2.json" is "Module 1 2", unless it brings a heading of its own.</summary>
    public static string UrlSegmentToLabel(string urlSegment) =>
        Url.Parse(urlSegment).GetQueryFirstParameter("heading")
        ?? FirstLetters.Replace(
            Extension.Replace(urlSegment.Split('?')[0], "").Replace('_', ' '),
            static letter => letter.Value.ToUpperInvariant());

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

    public void CreateBreadcrumbs(BreadcrumbsViewModel model)
    {
        if (DontShowOnBreadcrumbsLinkBlacklist.Append(DontShowLinkForUrlRegex)
            .Any(pattern => Matches(model.Url, pattern)))
        {
            return;
        }

        var present = Url.Parse(RouterSingleton.CurrentUrl);
        _useBackButton = present.QueryContains("navigate_back");
        _hideBreadcrumbs = present.QueryContains("hide_navigation");
        LevelDownLink = model.Crumbs.LastOrDefault(static crumb => !string.IsNullOrEmpty(crumb.Link)).Link
            ?? (Matches(model.Url, ShowHomeLinkForUrlRegex) ? HomeLink : null);
    }

    public void UpdateButtonImage(int spinCount)
    {
        Spinner?.Active = spinCount > 0;
        if (_hideBreadcrumbs || Spinner is { Active: true })
            SetNavigationButtonsState(false, false, false);
        else
        {
            SetNavigationButtonsState(
                !_useBackButton && LevelDownLink is not null, !_useBackButton && LevelDownLink is null, _useBackButton);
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

    /// <summary>Most patterns are plain words, for which nothing has to be compiled.</summary>
    private static bool Matches(string text, string pattern) => pattern.All(char.IsAsciiLetterOrDigit)
        ? text.Contains(pattern, StringComparison.OrdinalIgnoreCase)
        : Regex.IsMatch(text, pattern, RegexOptions.IgnoreCase);

    [GeneratedRegex(@"\.[^.]+$")]
    private static partial Regex Extension { get; }

    [GeneratedRegex(@"\b[a-zA-Z]")]
    private static partial Regex FirstLetters { get; }
}
