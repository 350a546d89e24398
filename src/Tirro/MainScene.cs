using Modules.Init;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro;

/// <summary>Builds the main scene, which follows the splash screen: the pages, and the lasting objects of all
/// features.</summary>
internal static class MainScene
{
    /// <summary>The minimum size of a window with the tablet layout, in logical pixels.</summary>
    private static readonly Vector2 MinWideSize = new(900, 600);

    private const float MinTextSize = 11;

    private static readonly LayoutConfig[] Layouts =
    [
        new(LayoutType.Any, new(412, 892))
        {
            UsesLogicalPixels = true, PaddingWidth = 16, GutterWidth = 16, ColumnsCount = 4, MinSize = new(412, 700),
            MinGrownSize = new(412, 700), MinTextSize = MinTextSize,
        },
        new(LayoutType.PhoneLandscapeAny, new(892, 412))
        {
            UsesLogicalPixels = true, PaddingWidth = 16, GutterWidth = 16, ColumnsCount = 8, MinSize = new(892, 412),
            MinGrownSize = new(892, 412), MinTextSize = MinTextSize,
        },
        new(LayoutType.TabletAny, new(1180, 820))
        {
            UsesLogicalPixels = true, EnlargeFromSize = new(1920, 1080),
            PaddingWidth = 24, GutterWidth = 16, ColumnsCount = 12,
            MinSize = MinWideSize, MinGrownSize = new(1092, 820), MinTextSize = MinTextSize,
        },
    ];

    public static SceneObject Build(Configuration configuration, IReadOnlyList<Feature> features)
    {
        foreach (var feature in features)
            feature.RegisterComponents?.Invoke();
        MainMenu menu = new(features);
        PageNavigator pages = new([.. features, menu.Feature]);
        SceneObject[] topLevelObjects =
        [
            .. features.SelectMany(static feature => feature.PersistentObjects).Select(static create => create()),
            pages.Scene, menu.Scene,
        ];
        return new SceneObject("Main")
        {
            // Comes first, since the handlers of links ask it whether this is the first launch.
            LogicScene.Build(configuration, [.. pages.Layers, menu.Scene]),
            new SceneObject("Layout")
            {
                new LayoutManager
                {
                    LayoutConfigs = Layouts, MinTabletSize = MinWideSize,
                    CanvasScalers = [.. topLevelObjects.SelectMany(static root => root.GetAll<Canvas>())],
                },
            },
        }.With(topLevelObjects);
    }
}
