/*
 * Tests a formatter that spreads a title over up to three labels and scales each line to the width
 * of the panel. SetText chooses the lines and hides labels it does not need, and a later change of
 * the panel size is picked up in the next frame. The tests judge the result by the boxes of the
 * visible characters, since the label rectangles alone would not show whether the text fills them.
 */
using Orvo.UI.Visual;
using Tirro.UI;

namespace Spare.Tests;

public sealed class TextRectFormatterTests : StageTest
{
    private readonly RectNode _panel = new() { SizeDelta = new(200, 180) };
    private readonly TextLabel[] _labels = [new(), new(), new()];
    private readonly RectNode[] _wrappers;
    private readonly TextRectFormatter _formatter;

    public TextRectFormatterTests()
    {
        _wrappers = [.. _labels.Select(static _ => new RectNode
        {
            AnchorMin = new(0, 1), AnchorMax = Vector2.One, Pivot = new(0.5f, 1),
        })];
        _formatter = new() { TextComponents = _labels, Wrappers = _wrappers, Panel = _panel };
        Show(new SceneObject("Panel") { _panel, _formatter }.With(_labels.Zip(_wrappers, static (label, wrapper) =>
            new SceneObject("Line") { wrapper, new SceneObject("Text") { RectNode.Fill(), label } })));
    }

    /// <summary>
    /// Relies on the labels being used in order from the first: tests use an index into this list
    /// for _labels and _wrappers as well.
    /// </summary>
    private string[] Shown => [.. _labels.Where(static l => l.Object.ActiveInTree).Select(static l => l.Text)];

    private (Vector2 Min, Vector2 Max) VisibleBounds(TextLabel label)
    {
        // Blank characters are left out because they would widen the bounds without being seen.
        // The text needs at least one visible character, as Min and Max throw on an empty
        // sequence.
        var boxes = label.FindCharBoxes().Where(static b => !b.IsBlank).ToList();
        return (
            new(boxes.Min(static b => b.Min.X), boxes.Min(static b => b.Min.Y)),
            new(boxes.Max(static b => b.Max.X), boxes.Max(static b => b.Max.Y)));
    }

    [Fact]
    public void EachLineFillsTheWidthOfThePanel()
    {
        _formatter.SetText("Down by the harbour at night");
        Host.Step();
        Assert.Equal("Down by the harbour at night", string.Join(' ', Shown));
        Assert.InRange(_formatter.TotalHeight, 50, 180);
        for (var i = 0; i < Shown.Length; i++)
        {
            var (min, max) = VisibleBounds(_labels[i]);
            // Bounds are relative to the centre of the label, so a panel of width 200 reaches from
            // -100 to 100.
            Assert.Equal(-100, min.X, 1.5f);
            Assert.Equal(100, max.X, 1.5f);
            Assert.Equal(_wrappers[i].Height, max.Y - min.Y, 2f);
            if (i > 0)
                Assert.Equal(_wrappers[i - 1].Position.Y - _wrappers[i - 1].Height - 5, _wrappers[i].Position.Y, 0.01f);
        }

        _panel.SizeDelta = new(120, 180);
        Host.Step();
        // Half of the new width of 120. The text is not set again, so the formatter has to notice
        // the change of size itself.
        Assert.Equal(60, Shown.Select((_, i) => VisibleBounds(_labels[i]).Max.X).Max(), 1.5f);
    }

    [Theory]
    [InlineData("Incomprehensibilities", "Incomprehe nsibilities")]
    [InlineData(
        "one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen",
        "one two three", "...")]
    public void SplitsLongWordsAndShortensLongTitles(string title, string start, string end = "")
    {
        // No frame is stepped here: the lines must be ready when SetText returns.
        _formatter.SetText(title);
        Assert.StartsWith(start, string.Join(' ', Shown));
        Assert.EndsWith(end, Shown[^1]);
    }

    [Fact]
    public void FitsTextIntoALowPanel()
    {
        _panel.SizeDelta = new(200, 15);
        _formatter.SetText("Hey");
        // The height of the panel is the limit here: at full width the short word would be taller
        // than 15.
        Assert.Equal((1, 15f), (Shown.Length, MathF.Round(_formatter.TotalHeight)));
        _formatter.SetText("Mockingbirds");
        // In a low panel a long word shrinks to one line instead of being split.
        Assert.Equal(["Mockingbirds"], Shown);
        _formatter.SetText("\t");
        Assert.Equal(15, _formatter.TotalHeight);
        _formatter.SetText(" ");
        Assert.All(Shown, Assert.Empty);
    }
}
