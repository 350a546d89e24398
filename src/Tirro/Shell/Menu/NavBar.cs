using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Builds the navigation bar with the tabs. It is at the bottom of an upright phone, and a rail on the left of
/// a wide screen.</summary>
internal static class NavBar
{
    public const float Height = PageFrame.BarHeight;
    public const float RailWidth = PageFrame.RailWidth;

    private static readonly Vector2 ItemSize = new(77.6f, 70);

    public static SceneObject Build(IReadOnlyList<PageEntry> pages)
    {
        var items = pages.Select(static page => BuildItem(page)).ToArray();
        var logo = BuildLogo();
        PageFooter footer = new();
        FocusRow row = new();
        return new SceneObject("Tab bar")
        {
            new Group(), Anchored.Bottom(Height), Responsive.Layouts(Anchored.Bottom(Height), CreateRailRect()),
            new TabStrip { Items = items, Logo = logo, Footer = footer, Row = row }, footer, row,
            new RoundedImage { Radius = new(24, 24, 0, 0), Shadow = Theme.Elevation("bar") },
            new SimpleButtonGroup
            {
                Buttons = [.. items.Select(static item => item.Get<NavBarItem>()).OfType<NavBarItem>()],
            },
        }.With(logo).With(items);
    }

    private static RectNode CreateRailRect() => new()
    {
        AnchorMin = Vector2.Zero, AnchorMax = new(0, 1), Pivot = new(0, 0.5f), SizeDelta = new(RailWidth, 0),
    };

    /// <summary>The logo at the top of the rail, which opens the main menu.</summary>
    private static SceneObject BuildLogo()
    {
        const float size = 40;
        return new("Sign", active: false)
        {
            new RectNode { Anchor = new(0.5f, 1), Position = new(0, -44), SizeDelta = new(size) }, new Touchable(),
            new Button { Clicked = { MainMenu.Open } }, new FocusRing(), Brand.Logo(Anchored.Middle(size, size)),
        };
    }

    private static SceneObject BuildItem(PageEntry page)
    {
        SceneObject selected = new("Selected") { RectNode.Fill() };
        selected.Add(new SceneObject("Ground")
        {
            RectNode.Fill(1), new RoundedImage { Colour = Theme.Colour("surface-white") },
        });
        selected.Add(new SceneObject("Pill")
        {
            CreatePillRect(), new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("coral/100") },
        });
        selected.With(BuildIconAndTitle(page, "coral/500"));
        return new SceneObject(page.Title)
        {
            Anchored.Middle(ItemSize.X, ItemSize.Y), new Touchable(), new Button(),
            new FocusRing { Radius = 16, Distance = -8 },
            new SimpleButton { OnClick = { () => Open(page) } },
            new NavBarItem { BaseRoute = [page.Route + "/"], SelectedGraphic = selected },
        }.With(BuildIconAndTitle(page, "text-tertiary")).With(selected);
    }

    /// <summary>Opens a tab. Clicked on its own pages, it leads to the page without parameters, and Back doesn't bring
    /// these back.</summary>
    private static void Open(PageEntry page)
    {
        var url = page.Route + "/";
        if (RouterSingleton.CurrentUrl.StartsWith(url + "?", StringComparison.Ordinal))
        {
            RouterSingleton.ReturnTo(url);
            return;
        }

        var latest = page.KeepsParameters && !RouterSingleton.CurrentUrl.StartsWith(url, StringComparison.Ordinal)
            ? RouterSingleton.Bookmark.FirstOrDefault(visited => visited.Split('?')[0] == url) : null;
        RouterSingleton.PushUrl(latest ?? url);
    }

    private static RectNode CreatePillRect() =>
        new() { Anchor = new(0.5f, 1), Pivot = new(0.5f, 1), Position = new(0, -9), SizeDelta = new(56, 32) };

    private static IEnumerable<SceneObject> BuildIconAndTitle(PageEntry page, string colour) =>
    [
        Parts.Icon(
            page.Icon,
            new() { Anchor = new(0.5f, 1), Pivot = new(0.5f, 1), Position = new(0, -13), SizeDelta = new(24, 24) },
            colour),
        Parts.Text(page.Title, "Tab", Anchored.Top(20, 44), colour, HorizontalAlignment.Center),
    ];

    /// <summary>Lays out the buttons side by side in the bar, or one below the other in the rail.</summary>
    private sealed class TabStrip : Component, ISizeListener
    {
        /// <summary>The space above the first button, which holds the logo. Low windows need it for the
        /// buttons.</summary>
        private const float RailTop = 108;

        /// <summary>The distance from one button to the next.</summary>
        private const float RailStep = 78;

        public required IReadOnlyList<SceneObject> Items { get; init; }

        /// <summary>The logo above the buttons. It is hidden if there is no space for it.</summary>
        public required SceneObject Logo { get; init; }

        /// <summary>Enabled only while this is a bar.</summary>
        public required PageFooter Footer { get; init; }

        public required FocusRow Row { get; init; }

        public void SizeChanged() => Arrange();

        protected override void EnableStep() => Arrange();

        private void Arrange()
        {
            var size = Rect.Size;
            var isRail = size.Y > size.X;
            Footer.Enabled = !isRail;
            Row.IsColumn = isRail;
            var count = Items.Count;
            var step = isRail ? Math.Min(RailStep, size.Y / Math.Max(1, count)) : (size.X - 24) / Math.Max(1, count);
            var top = isRail ? Math.Clamp(size.Y - step * count, 0, RailTop) : 0;
            Logo.Active = top == RailTop;
            for (var i = 0; i < count; i++)
            {
                var rect = Items[i].Rect;
                rect.Anchor = rect.Pivot = new(0, 1);
                rect.SizeDelta = isRail ? new(size.X, Math.Min(ItemSize.Y, step)) : new(step, ItemSize.Y);
                rect.Position = isRail ? new(0, -top - i * step) : new(12 + i * step, -3);
            }

            if (Object.Get<RoundedImage>() is { } background)
                background.Radius = isRail ? 0 : new CornerRadius(24, 24, 0, 0);
        }
    }
}
