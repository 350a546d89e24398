using Tirro.UI;

namespace Tirro.Shell;

/// <summary>A step of a tutorial: the element that it explains, its texts, and its button.</summary>
public sealed record TutorialPage(RectNode Element, string Title, string Text, string Button)
{
    /// <summary>The action of the button, before the next step begins.</summary>
    public Action? Clicked { get; init; }

    /// <summary>The picture below the text, which is only shown on upright screens.</summary>
    public SceneObject? Picture { get; init; }
}

/// <summary>Builds tutorials.</summary>
internal static class TutorialScene
{
    private const float Width = 340;

    /// <summary>Builds a tutorial. Its object has to be placed on the page that it explains.</summary>
    public static PopupTutorials Build(SceneEvent started, SceneEvent done, params IReadOnlyList<TutorialPage> pages)
    {
        SceneObject[] backgrounds = [.. pages.Select(static page => WithFade(Spotlight.Build(page.Element)))];
        PopupTutorials? tutorial = null;
        SceneObject[] steps = [.. pages.Select(page => BuildStep(page, () =>
        {
            page.Clicked?.Invoke();
            tutorial?.NextStep();
        }))];
        SceneObject body = new SceneObject("Tutorial") { RectNode.Fill() }.With(backgrounds).With(steps);
        tutorial = new()
        {
            Body = body,
            Steps = [.. steps.Select(static step => step.Get<PopupTutorialStep>()).OfType<PopupTutorialStep>()],
            Backgrounds = [.. backgrounds.Select(static b => b.Get<SimpleAnimator>()).OfType<SimpleAnimator>()],
            OnTutorialStarted = started, TutorialDone = done,
        };
        // Callers reach this object as "tutorial.Object".
        _ = new SceneObject("Tutorial") { RectNode.Fill(), tutorial, body };
        return tutorial;
    }

    private static SceneObject BuildStep(TutorialPage page, Action clicked)
    {
        RectNode bubble = new() { Anchor = Vector2.Zero, Pivot = Vector2.Zero, SizeDelta = new(Width, 0) };
        var bubbleObject = new SceneObject("Bubble")
        {
            bubble, new SizeToContent { Vertical = Fit.Preferred }, new AnimateTutorialBubble(),
            new RoundedImage { Radius = 24, Shadow = Theme.Elevation("3") },
            new VerticalGroup { Padding = new(20, 18), Spacing = 8, ForceExpand = (true, false) },
            new SceneObject("Title") { Parts.Label(page.Title, "Heading 3") },
            new SceneObject("Words") { Parts.Label(page.Text, "Body 1") },
        }.With(page.Picture is { } picture ? [picture] : []).With(
            new SceneObject("Space") { new LayoutElement { Preferred = new(-1, 2) } },
            Buttons.Primary(page.Button, clicked, Anchored.Middle(0, Buttons.CardHeight)).With(new Shortcut()));
        return WithFade(new(page.Title)
        {
            RectNode.Fill(), new Group(),
            new PopupTutorialStep { Config = new(page.Picture is { } drawn ? [drawn] : [], []) },
            new SceneObject("Place")
            {
                new BubblePositioner { Target = page.Element, Bubble = bubble }, bubbleObject,
            },
        });
    }

    private static SceneObject WithFade(SceneObject target)
    {
        target.Fade(0.2f, 0.15f);
        return target;
    }
}
