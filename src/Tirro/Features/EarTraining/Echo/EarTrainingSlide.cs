using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>A page of a <see cref="SwipeSlidesCollection"/>.</summary>
internal class EarTrainingSlide : Behaviour
{
    private const float HeadHeight = 96;
    private const float Gap = 12;

    /// <summary>The scale of the instruction in a large window, where it stands beside a large picture.</summary>
    private const float LargeScale = 1.3f;

    private const float Margin = PageFrame.Margin;

    public EarTrainingSlide(SceneObject content) => content.Add(this);

    /// <summary>Creates a slide with an instruction, a picture and buttons at the lower edge. On a wide screen the
    /// picture is beside the rest.</summary>
    public EarTrainingSlide(string title, TextLabel label, SceneObject picture, params SceneObject[] buttons)
        : this(new(title))
    {
        var buttonsHeight = buttons.Sum(static button => button.GetOrAdd<LayoutElement>().Preferred.Y + Gap);
        var upper = BuildRightHalf(buttonsHeight + HeadHeight, 0, HeadHeight);
        var lower = BuildRightHalf(buttonsHeight + HeadHeight, HeadHeight, buttonsHeight);
        const float largeHeadHeight = LargeScale * HeadHeight;
        var largeUpper = BuildRightHalf(buttonsHeight + largeHeadHeight, 0, HeadHeight);
        largeUpper.Scale = new(LargeScale);
        // Laid out narrower, so that it is as wide as the lower part once it is scaled up.
        const float sideMargin = (1 - 1 / LargeScale) / 4;
        largeUpper.AnchorMin += new Vector2(sideMargin, 0);
        largeUpper.AnchorMax -= new Vector2(sideMargin, 0);
        var largeLower = BuildRightHalf(buttonsHeight + largeHeadHeight, largeHeadHeight, buttonsHeight);
        RectNode left = new() { AnchorMin = Vector2.Zero, AnchorMax = new(0.5f, 1) };
        left.SetOffsets(new(Margin), new(-Margin));
        Object.With(
            BuildResponsiveBox("Header", Anchored.Top(HeadHeight, Margin, Margin), upper, largeUpper).With(
                new VerticalGroup { Spacing = 8, ForceExpand = (true, false) }).With(
                new SceneObject("Title") { BuildCentredText(title, "Heading 1") }, new("Text") { label }),
            BuildResponsiveBox(
                "Picture", Anchored.Inside(Margin, Margin + HeadHeight + Gap, Margin, buttonsHeight + Gap + Margin),
                left, left)
                .With(picture),
            BuildResponsiveBox("Buttons", Anchored.Bottom(buttonsHeight, Margin, Margin), lower, largeLower).With(
                new VerticalGroup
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

    private static SceneObject BuildResponsiveBox(string name, RectNode narrow, RectNode wide, RectNode large) =>
        new(name) { narrow, Responsive.Layouts(narrow, wide, large) };

    /// <summary>Returns a rectangle in the right half of the slide.</summary>
    /// <param name="columnHeight">The height of the column to which it belongs, which is vertically centred.</param>
    /// <param name="top">The distance from the top of that column.</param>
    /// <param name="height">The height of the rectangle.</param>
    private static RectNode BuildRightHalf(float columnHeight, float top, float height) => new()
    {
        AnchorMin = new(0.5f), AnchorMax = new(1, 0.5f), Pivot = new(0.5f, 1),
        Position = new(0, columnHeight / 2 - top), SizeDelta = new(-2 * Margin, height),
    };
}
