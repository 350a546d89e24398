using Tirro.UI;

namespace Tirro.Shell;

/// <summary>The area in which the pages of the tabs are shown. On a wide screen it leaves space for the rail, if that
/// is visible.</summary>
internal sealed class TabArea
{
    private readonly RectNode _wideRect = Anchored.Inside(NavBar.RailWidth, 0, 0, 0);
    private readonly UIComponentFreeTransformModifier _layouts;

    public TabArea()
    {
        _layouts = new()
        {
            TransformConfigs =
            [
                new(LayoutType.Any, RectNode.Fill()), new(LayoutType.PhoneLandscapeAny, _wideRect),
                new(LayoutType.TabletAny, _wideRect),
            ],
        };
        Object = new("Tabs") { RectNode.Fill(), _layouts };
    }

    public SceneObject Object { get; }

    public void SetRailVisible(bool isVisible)
    {
        _wideRect.SetOffsets(new(isVisible ? NavBar.RailWidth : 0, 0), Vector2.Zero);
        // At the start, the layouts are applied as soon as the kind of screen is known.
        if (LayoutManager.Instance is not null)
            _layouts.Refresh();
    }
}
