using Tirro.UI;

namespace Tirro.Shell;

/// <summary>One thing to explain: the element, a title and a few words, and the button that leads on.</summary>
public sealed record TutorialPage(RectNode Element, string Title, string Words, string Button)
{
    /// <summary>What the button does before it leads on.</summary>
    public Action? Clicked { get; init; }

    /// <summary>Below the words, where an upright screen has room for it.</summary>
    public SceneObject? Picture { get; init; }
}

/// <summary>Tutorials in the house style.</summary>
internal static class TutorialScene
{
    private const float Width = 340;

    /// <summary>Its object has to stand on the screen that it explains.</summary>
    public static PopupTutorials Build(SceneEvent started, SceneEvent done, params IReadOnlyList<TutorialPage> pages)
    {
        SceneObject[] backgrounds = [.. pages.Select(static page => Fading(Spotlight.Build(page.Element)))];
        PopupTutorials? tutorial = null;
        SceneObject[] steps = [.. pages.Select(page => Step(page, () =>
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
        _ = new SceneObject("Tutorial") { RectNode.Fill(), tutorial, body };
        return tutorial;
    }

    private static SceneObject Step(TutorialPage page, Action clicked)
    {
        RectNode bubble = new() { Anchor = Vector2.Zero, Pivot = Vector2.Zero, SizeDelta = new(Width, 0) };
        var shown = new SceneObject("Bubble")
        {
            bubble, new SizeToContent { Vertical = Fit.Preferred }, new AnimateTutorialBubble(),
            new RoundedImage { Radius = 24, Shadow = Theme.Elevation("3") },
            new VerticalGroup { Padding = new(20, 18), Spacing = 8, ForceExpand = (true, false) },
            new SceneObject("Title") { Parts.Label(page.Title, "Heading 3") },
            new SceneObject("Words") { Parts.Label(page.Words, "Body 1") },
        }.With(page.Picture is { } picture ? [picture] : []).With(
            new SceneObject("Space") { new LayoutElement { Preferred = new(-1, 2) } },
            Buttons.Primary(page.Button, clicked, Anchored.Middle(0, Buttons.CardHeight)).With(new Shortcut()));
        return Fading(new(page.Title)
        {
            RectNode.Fill(), new Group(),
            new PopupTutorialStep { Config = new(page.Picture is { } drawn ? [drawn] : [], []) },
            new SceneObject("Place")
            {
                new BesideElement { Target = page.Element, Bubble = bubble }, shown,
            },
        });
    }

    private static SceneObject Fading(SceneObject shown)
    {
        shown.Fade(0.2f, 0.15f);
        return shown;
    }
}
