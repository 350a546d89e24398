/*
 * Lays out six panels in two columns, each with three bold labels for a formatter to fill with a
 * title. Build turns every title into a panel at its place in the grid, and Panel creates the
 * labels, the lines around them and the room they share. The Writing behaviour passes the text to
 * the formatter only in its start step.
 */
using Orvo.UI.Visual;

namespace Gallery;

/// <summary>Titles of any length that fill their panels.</summary>
public static class TitleScene
{
    private static readonly string[] Titles =
    [
        "Skip to My Lou", "Down by the harbour at night", "Hey",
        "Where the old ferry turned its lanterns low and nobody waved",
        "Row, Row, Row Your Boat", "Incomprehensibilities",
    ];

    /// <summary>
    /// Even indices go to the left column and odd ones to the right, with a new row after every
    /// two: title 3 lands at x = 20 + 191 = 211 and y = 24 + 200 = 224.
    /// </summary>
    public static SceneObject Build() => new SceneObject("Titles") { new Canvas(), PageFrame.Background() }
        .With(Titles.Select((title, i) => Panel(title, 20 + i % 2 * 191, 24 + i / 2 * 200)));

    private static SceneObject Panel(string title, float x, float y)
    {
        TextLabel[] labels = [.. Enumerable.Range(0, 3).Select(static _ => new TextLabel { Weight = FontWeight.Bold })];
        RectNode[] lines = [.. labels.Select(static _ => Anchored.Top(0))];
        var room = RectNode.Fill(16);
        TextRectFormatter formatter = new() { TextComponents = labels, Wrappers = lines, Panel = room };
        return new(title)
        {
            Anchored.TopLeft(x, y, 181, 188),
            new RoundedImage { Radius = 20, Gradient = Theme.Gradient("songs gradient") },
            new SceneObject("Room") { room, formatter, new Writing { Formatter = formatter, Title = title } }
                .With(labels.Zip(lines, static (label, line) =>
                    new SceneObject("Line") { line, new SceneObject("Text") { RectNode.Fill(), label } })),
        };
    }

    private sealed class Writing : Behaviour
    {
        public required TextRectFormatter Formatter { get; init; }

        public required string Title { get; init; }

        protected override void StartStep() => Formatter.SetText(Title);
    }
}
