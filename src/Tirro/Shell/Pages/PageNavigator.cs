using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Holds all pages, and shows the one that the URL asks for.</summary>
public sealed class PageNavigator
{
    private readonly List<PageView> _views;
    private readonly SwitchNavigationController _navigation;
    private readonly SceneObject _tabBar;
    private readonly TabArea _tabArea = new();

    public PageNavigator(params IReadOnlyList<Feature> features)
    {
        PageEntry[] pages = [.. features.SelectMany(static feature => feature.Pages)];
        _views = [.. pages.Select(static page => new PageView { Entry = page })];
        TransitionController transitions = new();
        TimedTransitionDriver driver = new();
        SceneObject transitionObject = new("Transitions") { transitions, driver };
        FadeTransition fade = new() { ConfiguredDriver = driver };
        SlideTransition slideFromRight = new() { ConfiguredDriver = driver };
        SlideTransition slideFromLeft = new()
        {
            ConfiguredDriver = driver, SlideDirection = SlideTransition.Direction.PresentFromLeftDismissToLeft,
        };
        var matrix = BuildTransitionMatrix(fade, slideFromRight, slideFromLeft);
        foreach (var component in new Component[] { fade, slideFromRight, slideFromLeft, matrix })
            transitionObject.Add(component);
        _navigation = new() { TransitionController = transitions, DefaultTransition = matrix };
        transitionObject.Add(_navigation);

        _tabBar = NavBar.Build([.. pages.Where(static page => page.IsTab)]);
        var tabs = _tabArea.Object;
        SceneObject innerPages = new("Inner pages") { RectNode.Fill(), new TabBarCover(this) };
        foreach (var view in _views)
        {
            (ShowsTabBar(view) ? tabs : innerPages).Add(new SceneObject(view.Entry.Title)
            {
                RectNode.Fill(), new Group(), view, new OrientationLock { Mode = view.Entry.Orientation },
                new UIComponentVisibilityTemplateRoot(),
            });
        }

        Layers = [tabs, _tabBar, innerPages];
        Scene = new SceneObject("Pages")
        {
            new Canvas(), UI.PageFrame.Background(), transitionObject, tabs, _tabBar, innerPages, LoadingBar.Build(),
        };
        Router = RouterTree.Build(
            _views.Select(BuildRoute).Concat(features.SelectMany(static feature => feature.Routes)),
            _views.Select(static view => view.Entry).Where(static page => page.AliasRoute.Length > 0)
                .ToDictionary(static page => page.AliasRoute, static page => page.Route));
        Scene.Add(Router.Object);
        Scene.Add(HighlightScene.Build(Router));
        Scene.Add(new SceneObject("Back") { new BackButton { OnBackButton = { GoBack } } });
        Scene.Add(new SwipeBack { Navigation = _navigation, FindPreviousPage = FindPreviousPage });
        Scene.Add(new IdlePreloader(_views.Where(static view => view.Entry.IsTab || view.Entry.IsPreloaded))
        {
            Navigation = _navigation,
        });
    }

    public SceneObject Scene { get; }

    /// <summary>The layers of pages, and the navigation bar.</summary>
    public IReadOnlyList<SceneObject> Layers { get; }

    public RouterSingleton Router { get; }

    public View? CurrentView => _navigation.CurrentView;

    private static bool ShowsTabBar(PageView view) => view.Entry.IsTab || view.Entry.KeepsTabBar;

    /// <summary>Handles "back": closes whatever lies on top first.</summary>
    private void GoBack()
    {
        if (CurrentView?.Object.GetBelow<PopupTutorials>() is { IsRunning: true } tutorial)
            tutorial.Skip();
        else if (PopupManager.Instance is { IsPopupOpen: true } popups)
            popups.GoBack();
        else if (CurrentView?.Object.GetBelow<AnimateTutorialInfo>() is { IsOpen: true } explanations)
            explanations.ToggleTutorialInfo();
        else if (!FullScreen.TryLeaveByEscape() && CurrentView?.Object.GetBelow<IBackHandler>()?.StepBack() != true)
            RouterSingleton.GoBack();
    }

    /// <summary>The page that a swipe from the edge leads back to, or null. Tabs lie side by side, so none leads to
    /// another. A module below the Learn tab leads back, and so does the tuner opened from a song.</summary>
    private PageView? FindPreviousPage()
    {
        var isTab = _tabBar.Active && CurrentView is PageView { Entry.IsTab: true, Url.Path: "" };
        if (isTab || PopupManager.Instance is { IsPopupOpen: true })
            return null;
        var url = RouterSingleton.PreviousUrl?.Split('?')[0].TrimEnd('/') + "/";
        return _views.Where(view => view.Entry.MatchesUrl(url))
            .MaxBy(static view => view.Entry.Route.Length);
    }

    private RouteEntry BuildRoute(PageView view) =>
        new(view.Entry.Route, () => new DelegateRouter { OnDispatchUrl = { url => Open(view, url) } });

    private void Open(PageView view, Url url)
    {
        // A page that was swiped in is open already, and may already show a popup.
        if (!view.IsSwipedIn || $"{url}" != $"{view.Url}")
        {
            PopupManager.Instance?.OnPageLeft.Raise();
            view.IsSwipedIn = false;
            view.Url = url;
        }

        _navigation.SwitchView(view, animated: _navigation.CurrentView is not null);
        // A lesson, or the first visit, offers no other pages.
        _tabBar.Active = !url.QueryContains("hide_navigation") && !url.QueryContains("navigate_back")
            && !HideElementFromParameters.IsRequestedBy(url);
        _tabArea.SetRailVisible(_tabBar.Active);
        // A page may belong to another tab than its URL says.
        _tabBar.Get<SimpleButtonGroup>()?.OnRoute(
            url.GetQueryFirstParameter("breadcrumbs") ?? view.Entry.Route + "/");
    }

    private TransitionMatrix BuildTransitionMatrix(
        FadeTransition fade, SlideTransition slideFromRight, SlideTransition slideFromLeft) => new()
        {
            DefaultPresentTransition = fade, DefaultDismissTransition = fade,
            ViewMappings =
        [
            .. _views.Select(view => (View: view, Transitions: GetTransitions(view, slideFromRight, slideFromLeft)))
                .Select(static page => new TransitionMatrix.ViewMapping(page.View)
                {
                    PresentFromViews = page.Transitions, DismissToViews = page.Transitions,
                }),
        ],
        };

    /// <summary>Returns the transitions from all pages of another depth. Deeper pages slide in from the right, others
    /// from the left.</summary>
    private IReadOnlyList<TransitionMatrix.TransitionMapping> GetTransitions(
        PageView view, SlideTransition slideFromRight, SlideTransition slideFromLeft) =>
    [
        .. _views.Where(other => other.Entry.Depth != view.Entry.Depth)
            .Select(other => new TransitionMatrix.TransitionMapping(
                other, other.Entry.Depth < view.Entry.Depth ? slideFromRight : slideFromLeft)),
    ];

    /// <summary>Catches taps while a page without the navigation bar is shown or being left. During a transition the
    /// pages ignore taps, which would reach the bar below them.</summary>
    private sealed class TabBarCover(PageNavigator pages) : Behaviour
    {
        private readonly Touchable _area = new() { Enabled = false };

        protected override void WakeStep() => Object.Add(_area);

        protected override void UpdateStep()
        {
            _area.Enabled = pages.CurrentView is PageView view && !ShowsTabBar(view);
            pages._tabBar.Get<PageFooter>()?.IsCovered = _area.Enabled;
        }
    }
}
