/*
 * Builds two full pages under one navigation controller, and switches between them. When Move is
 * called in every frame, it starts the next slide as soon as the last has ended.
 */
using Gallery;
using Orvo.UI;
using Tirro.UI;

namespace Figures;

/// <summary>A full page slides in over another one, and out again, without a pause.</summary>
internal static class Slides
{
    public static SceneObject Build()
    {
        TransitionController transitions = new();
        TimedTransitionDriver driver = new();
        SlideTransition slide = new()
        {
            ConfiguredDriver = driver, Way = SlideTransition.Direction.PresentFromRightDismissToLeft,
        };
        // Made ahead of the tree, because the controller needs home as its first view and the
        // pages hold the same two objects.
        View home = new(), settings = new();
        return new SceneObject("Slides")
        {
            new Canvas { Reference = new(412, 892) },
            new SceneObject("Ways")
            {
                transitions, driver, slide,
                new SwitchNavigationController
                {
                    TransitionController = transitions, DefaultTransition = slide, InitialView = home,
                },
            },
        }.With(Page(home, HomeScene.Build()), Page(settings, KitScene.Build()));
    }

    public static void Move(Stage stage)
    {
        var pages = stage.Scenes.Find<SwitchNavigationController>()!;
        // A slide is still running, and another must not start in the middle of it.
        if (pages.State != TransitionState.None)
            return;
        // Inactive views are included, so that a page which is switched off while the other one
        // shows is still found.
        var views = stage.Scenes.Active.Roots[0].GetAllBelow<View>(withInactive: true);
        pages.SwitchViewAnimated(views.First(view => view != pages.CurrentView));
    }

    private static SceneObject Page(View view, SceneObject content) =>
        new("Page") { RectNode.Fill(), new Group(), view, content };
}
