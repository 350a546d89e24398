using Modules.Audio;
using Modules.Init;
using Orvo.UI;
using Tirro.Browser;
using Tirro.PlayAlong;
using Tirro.Practice;
using Tirro.Shell;
using Tirro.Tune;
using Tirro.UI;

namespace Tirro;

/// What stands behind the splash: the pages, and above them popups and short messages.
internal static class MainScene
{
    private static readonly LayoutConfig[] Layouts =
    [
        new(LayoutType.Any, new(412, 892))
        {
            PaddingWidth = 16, GutterWidth = 16, ColumnsCount = 4, LeastSize = new(412, 700),
        },
        new(LayoutType.PhoneLandscapeAny, new(892, 412))
        {
            PaddingWidth = 16, GutterWidth = 16, ColumnsCount = 8, MatchWidthOrHeight = 1, LeastSize = new(892, 412),
        },
        new(LayoutType.TabletAny, new(1180, 820))
        {
            PaddingWidth = 24, GutterWidth = 16, ColumnsCount = 12, MatchWidthOrHeight = 1, LeastSize = new(1092, 820),
        },
    ];

    /// First pages stand in this order.
    private static Feature[] Features(Configuration configuration) =>
        [
            HomePage.Entry, PlayPageScene.Feature(configuration), TunePageScene.Feature(configuration),
            ChordLibraryPage.Entry, SettingsPage.Entry, CommonRoutes.Feature, OnboardingParts.Feature,
            PlayAlongScene.Feature,
        ];

    public static SceneObject Build(Configuration configuration)
    {
        var features = Features(configuration);
        // The first of them may be wanted by the first tap.
        _ = PackagedSounds.PrepareAsync();
        PackagedSounds.OfferStrums(Stage.Running.Assets);
        foreach (var feature in features)
            feature.NameComponents?.Invoke();
        MainMenu menu = new(features);
        PageStage pages = new([.. features, menu.Feature]);
        SceneObject[] layers =
            [pages.Scene, menu.Scene, PopupLayer.Build(), ToastLayer.Build(), KillSwitchScene.Build()];
        SceneObject main = new("Main")
        {
            LogicScene.Build(configuration, [.. pages.Layers, menu.Scene]), new SceneObject("Routes") { new AudioRouting() },
            new SceneObject("Sounds") { new SoundManager { Sounds = PackagedSounds.Library } },
            new SceneObject("Tutorials") { new TutorialOverlays(), new SongsPageIAM() },
            new SceneObject("Layout")
            {
                new LayoutManager
                {
                    LayoutConfigs = Layouts, CanvasScalers = [.. layers.SelectMany(l => l.GetAll<Canvas>())],
                },
            },
        };
        foreach (var layer in layers)
            main.Add(layer);
        return main;
    }
}
