using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>A page of a <see cref="SwipeSlidesCollection"/>.</summary>
internal class EarTrainingSlide : Behaviour
{
    private const float HeadHeight = 96;
    private const float Gap = 12;
    private const float Margin = PageFrame.Margin;

    public EarTrainingSlide(SceneObject content) => content.Add(this);

    /// <summary>Creates a slide with an instruction, a picture and buttons at the lower edge. On a wide screen the
    /// picture is beside the rest.</summary>
    public EarTrainingSlide(string title, TextLabel label, SceneObject picture, params SceneObject[] buttons)
        : this(new(title))
    {
        var buttonsHeight = buttons.Sum(static button => button.GetOrAdd<LayoutElement>().Preferred.Y + Gap);
        var upper = BuildRightHalf();
        var lower = BuildRightHalf();
        upper.SetOffsets(new(Margin, (buttonsHeight - HeadHeight) / 2), new(-Margin, (buttonsHeight + HeadHeight) / 2));
        lower.SetOffsets(
            new(Margin, -(buttonsHeight + HeadHeight) / 2), new(-Margin, (buttonsHeight - HeadHeight) / 2));
        RectNode left = new() { AnchorMin = Vector2.Zero, AnchorMax = new(0.5f, 1) };
        left.SetOffsets(new(Margin), new(-Margin));
        Object.With(
            BuildResponsiveBox("Header", Anchored.Top(HeadHeight, Margin, Margin), upper).With(
                new VerticalGroup { Spacing = 8, ForceExpand = (true, false) }).With(
                new SceneObject("Title") { BuildCentredText(title, "Heading 1") }, new("Text") { label }),
            BuildResponsiveBox(
                "Picture", Anchored.Inside(Margin, Margin + HeadHeight + Gap, Margin, buttonsHeight + Gap + Margin),
                left)
                .With(picture),
            BuildResponsiveBox("Buttons", Anchored.Bottom(buttonsHeight, Margin, Margin), lower).With(new VerticalGroup
            {
                Spacing = Gap, ForceExpand = (true, false), Alignment = Vector2.Zero,
            }).With(new ReadingWidth { Margin = 0, Top = 0 }).With(new PageFooter()).With(buttons));
    }

    /// <summary>Raised when the slide becomes the visible one.</summary>
    public SceneEvent SlidedInto { get; init; } = new();

    /// <summary>Raised when another slide is shown.</summary>
    public SceneEvent SlidedAway { get; init; } = new();

    /// <summary>Whether the learner can leave the slide by swiping. Otherwise only buttons lead on.</summary>
    public bool Swipeable { get; init; } = true;

    /// <summary>Whether the learner can swipe back to the slide before.</summary>
    public bool AllowBackwards { get; init; } = true;

    protected static TextLabel BuildCentredText(string text, string style) =>
        Parts.Label(text, style, null, HorizontalAlignment.Center);

    private static SceneObject BuildResponsiveBox(string name, RectNode narrow, RectNode wide) =>
        new(name) { narrow, Responsive.Layouts(narrow, wide) };

    private static RectNode BuildRightHalf() => new() { AnchorMin = new(0.5f), AnchorMax = new(1, 0.5f) };
}
