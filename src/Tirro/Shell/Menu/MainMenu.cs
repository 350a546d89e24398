using Tirro.UI;

namespace Tirro.Shell;

/// <summary>The main menu. The URL "menu/" opens it above the current page, and any other URL closes it.</summary>
public sealed class MainMenu
{
    private const string RouteName = "menu";
    private const float Width = 300;
    private const float Radius = 28;
    private const float HeaderHeight = 148;

    /// <summary>The order of the menu's canvas: above the pages, below popups.</summary>
    private const int CanvasOrder = 5;

    private readonly IReadOnlyList<PageEntry> _pages;
    private readonly SimpleAnimator _dimmer;
    private readonly MainMenuView _view;
    private readonly SceneObject _menu;

    /// <summary>Builds the menu with an entry for each page that has a menu icon.</summary>
    public MainMenu(IEnumerable<Feature> features)
    {
        _pages =
            [.. features.SelectMany(static feature => feature.Pages).Where(static page => page.MenuIcon.Length > 0)];
        SceneObject dimmer = new("Dimmer")
        {
            RectNode.Fill(), new Group(), new RoundedImage { Colour = Theme.Colour("surface-veil") },
            new Button { IsPointerOnly = true, Clicked = { () => _view?.Content?.Dismiss() } },
        };
        _dimmer = dimmer.Fade(0.3f, 0.3f);
        var panel = CreateLeftEdgeRect(-Width);
        SceneObject anchor = new("Panel") { panel };
        _view = new()
        {
            ViewAnchor = panel, OriginalPositionPortrait = panel.Position, OriginalPositionLandscape = panel.Position,
            SceneData = new(new() { RouterSingleton.GoBack }, new() { AboutPopup.Show }),
            ViewContainer = new(anchor, BuildContent),
        };
        _menu = new("Menu", active: false)
        {
            RectNode.Fill(), dimmer, new SceneObject("View") { CreateLeftEdgeRect(0), _view, anchor },
        };
        Scene = new("Main menu") { new Canvas { Order = CanvasOrder }, _menu };
    }

    public SceneObject Scene { get; }

    public Feature Feature => new()
    {
        Routes = [new(RouteName, () => new DelegateRouter { NavigatedTo = { Show }, NavigatedFrom = { Hide } })],
    };

    /// <summary>Opens the menu without an entry in the history.</summary>
    public static void Open() => RouterSingleton.Route(RouteName + "/");

    private static RectNode CreateLeftEdgeRect(float x) => new()
    {
        AnchorMin = Vector2.Zero, AnchorMax = new(0, 1), Pivot = new(0, 0.5f), Position = new(x, 0),
        SizeDelta = new(Width, 0),
    };

    private void Show()
    {
        _menu.Active = true;
        // A menu that was still sliding out isn't activated again, so its animations have to be started here.
        _dimmer.Appear();
        _view.Appear();
    }

    private void Hide()
    {
        _dimmer.Disappear();
        _view.Disappear(() => _menu.Active = false);
    }

    private SceneObject BuildContent()
    {
        MainMenuViewContent content = new() { DimmerAnimator = _dimmer };
        return new("Content")
        {
            // The corners on the left lie out of sight.
            Anchored.Inside(-Radius, 0, 0, 0), content, new Mask { Radius = Radius },
            new RoundedImage { Radius = Radius, Shadow = Theme.Elevation("3") }, BuildHeader(),
            new SceneObject("Entries")
            {
                Anchored.Inside(Radius, HeaderHeight + 8, 0, 16), new VerticalGroup { ForceExpand = (true, false) },
            }.With(_pages.Select(PageLink)).With(
                Menus.Action("help", "Help and feedback", TirroLogic.OnFeedback),
                Menus.Action("star", "Rate Tirro", content.OnRate),
                Menus.Action("info", "About Tirro", content.OnAbout)),
        };

        SceneObject PageLink(PageEntry page) =>
            Menus.Action(page.MenuIcon, page.Title, () => content.OpenUrl(page.Route + "/"));
    }

    private static SceneObject BuildHeader() => new SceneObject("Header")
    {
        Anchored.Top(HeaderHeight), new RoundedImage { Gradient = Theme.Gradient("sunrise") },
        Brand.Logo(Anchored.TopLeft(Radius + 21, 32, 56, 56)),
    }.With(Parts.Text("Tirro", "Heading 2", Anchored.TopLeft(Radius + 21, 98, 200, 32)));
}
