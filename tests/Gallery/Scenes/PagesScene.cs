using Spare;

namespace Gallery;

/// <summary>A stack of pages, each with its own transition in both directions.</summary>
public static class PagesScene
{
    public static SceneObject Build()
    {
        TransitionController transitions = new();
        TimedTransitionDriver driver = new() { Duration = 0.35f };
        SlideTransition slide = new()
        {
            ConfiguredDriver = driver, SlideDirection = SlideTransition.Direction.PresentFromRightDismissToLeft,
        };
        (string Title, string Colour, BasicTransition Way)[] ways =
        [
            ("First page", "surface-page", slide), ("From the right", "blue/50", slide),
            ("Out of the light", "coral/100", new FadeTransition { ConfiguredDriver = driver }),
            ("From below", "surface-success", new SlideTransition
            {
                ConfiguredDriver = driver, SlideDirection = SlideTransition.Direction.PresentFromBottomDismissToTop,
            }),
            ("A step back, and on", "surface-white", new PageTransition { ConfiguredDriver = driver }),
        ];
        View[] views = [.. ways.Select(static way => new View { Transition = way.Way })];
        StackNavigationController stack = new()
        {
            TransitionController = transitions, DefaultTransition = slide, InitialView = views[0], TimeOutDelay = 1,
        };
        return new SceneObject("Pages")
        {
            new Canvas { ReferenceSize = new(412, 892) }, new SceneObject("Stack") { transitions, driver, stack },
        }.With(ways.Select((way, i) => new SceneObject(way.Title)
        {
            RectNode.Fill(), new Group(), views[i],
            new SceneObject("Ground") { RectNode.Fill(), new RoundedImage { Colour = Theme.Colour(way.Colour) } },
            PageFrame.TitleBar(way.Title, i == 0 ? null : stack.PopViewAnimated),
            i == ways.Length - 1
                ? Buttons.Secondary("To the first page", stack.PopToRoot, Anchored.Middle(300, 52))
                : Buttons.Primary(
                    $"Next: {ways[i + 1].Title.ToLowerInvariant()}", () => stack.PushViewAnimated(views[i + 1]),
                    Anchored.Middle(300, 52)),
        }));
    }
}
