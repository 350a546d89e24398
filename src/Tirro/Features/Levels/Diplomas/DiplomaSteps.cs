using Tirro.UI;

namespace Tirro.Levels;

/// <summary>Parts that the steps of the diploma page share.</summary>
internal static class DiplomaSteps
{
    /// <summary>The number of steps before the certificate.</summary>
    private const int StepCount = 2;
    private const float Spacing = 12;
    private const float DotsHeight = 24;

    /// <summary>Builds a step with the diploma's header, a title and a text above its content.</summary>
    public static SceneObject Build(Diploma diploma, string title, string text,
        params IEnumerable<SceneObject> content)
    {
        var page = PageFrame.Column(new ReadingWidth { Top = DiplomaHeader.Height + 16, Bottom = 80 }, 0, Spacing,
        [
            new SceneObject("Words")
            {
                new VerticalGroup { Spacing = 4, ForceExpand = (true, false) },
                BuildCentredText(title, "Heading 1"), BuildCentredText(text, "Body 1"),
            },
            .. content,
        ]).With(new FillViewHeight { InPortrait = true });
        page.Find("Column")?.Add(DiplomaHeader.Build(diploma));
        return page;
    }

    public static SceneObject BuildCentredText(string text, string style) => new(text)
    {
        Parts.Label(text, style, align: HorizontalAlignment.Center),
    };

    /// <summary>Scrolls to the button that ends a step as soon as it appears, with the dots below it.</summary>
    public static ScrollIntoView ScrollToButtonAndDots() => new() { Margin = Spacing + DotsHeight };

    public static SceneObject BuildDots(int step) => new SceneObject("Steps")
    {
        new LayoutElement { Preferred = new(-1, DotsHeight) },
        new HorizontalGroup { Spacing = 4, Alignment = new(0.5f, 0.5f) },
    }.With(Enumerable.Range(0, StepCount).Select(i => new SceneObject("Step")
    {
        new LayoutElement { Preferred = new(i == step ? 28 : 8, 8) },
        new RoundedImage
        {
            Radius = CornerRadius.Capsule, Colour = Theme.Colour(i == step ? "blue/700" : "border-default"),
        },
    }));
}
