using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

/// <summary>A node of the line: its position from the middle and the top of the list, and its type, which gives the
/// colour (see <see cref="PathColours"/>). A node without a card only bends the line.</summary>
internal readonly record struct BackgroundLineNode(Vector2 Position, string Type, bool IsLocked, bool HasCard = true)
{
    public Colour Colour => PathColours.LineColour(IsLocked ? "learn_module_locked" : Type);
}

/// <summary>Draws the dotted line behind the cards of the path. Its colour changes from card to card.</summary>
internal sealed partial class LearnBackgroundLine : Component
{
    private const float DotSize = 6;
    private const float DotGap = 15;

    public float LineWidth { get; init; } = 16;

    /// <summary>The offset of the line's upper edge from that of the list, as a share of the list's height.</summary>
    public float OffsetTop { get; set; }

    /// <summary>The offset of the line's lower edge from that of the list, as a share of the list's height.</summary>
    public float OffsetBottom { get; set; }

    /// <summary>The offset of the line's left edge from that of the list, as a share of the list's width.</summary>
    public float OffsetLeft { get; set; }

    /// <summary>The offset of the line's right edge from that of the list, as a share of the list's width.</summary>
    public float OffsetRight { get; set; }

    /// <summary>Builds the line through these nodes. Add it to the cards, so that it scrolls with them.</summary>
    public SceneObject SetupLineGradients(IReadOnlyList<BackgroundLineNode> nodes, bool isInColumns)
    {
        if (nodes.Count > 0 && !nodes.Any(static node => node.HasCard))
            Log.Warning("No LearnCard_Module or LearnCard_Diploma objects found in objectsList.");
        SceneObject line = new("Background line") { Tag = CardListRenderer.TemporaryRendererTag };
        line.Add(Anchored.Top(0));
        line.Add(this);
        UpdateLinePosition();
        var withCards = nodes.Where(static node => node.HasCard);
        return isInColumns
            ? line.With(FindFirstOfRows([.. withCards]).Select(BuildHorizontalLine))
            : line.With(SplitAtCards(nodes).SelectMany(BuildSegments))
                .With(ShowNodes ? withCards.Select(CreateNodePoint) : []);
    }

    /// <summary>Applies changed offsets.</summary>
    public void UpdateLinePosition()
    {
        Rect.AnchorMin = new(OffsetLeft, 1 + OffsetBottom);
        Rect.AnchorMax = new(1 + OffsetRight, 1 + OffsetTop);
    }

    /// <summary>Returns the first node of each row. Within a row, the heights can differ a little.</summary>
    private IEnumerable<BackgroundLineNode> FindFirstOfRows(BackgroundLineNode[] nodes) =>
        nodes.Where((node, i) => i == 0 || node.Position.Y - nodes[i - 1].Position.Y > 2 * LineWidth);

    private SceneObject BuildHorizontalLine(BackgroundLineNode node)
    {
        Line dots = new() { Thickness = DotSize, DotSpacing = DotGap, Colour = node.Colour, IsHitTestVisible = false };
        return new("Band")
        {
            Anchored.Top(LineWidth, node.Position.Y - LineWidth / 2), new FullWidth(dots),
            new RoundedImage { Colour = Theme.Colour("surface-white").WithAlpha(0.8f), IsHitTestVisible = false },
            new SceneObject("Dots") { RectNode.Fill(), dots },
        };
    }

    /// <summary>Splits the line into pieces from card to card, so that pieces outside the view needn't be
    /// drawn.</summary>
    private static IEnumerable<BackgroundLineNode[]> SplitAtCards(IReadOnlyList<BackgroundLineNode> nodes)
    {
        var begin = 0;
        for (var i = 1; i < nodes.Count; i++)
        {
            if (nodes[i].HasCard)
            {
                yield return [.. nodes.Skip(begin).Take(i - begin + 1)];
                begin = i;
            }
        }
    }

    /// <summary>Builds the white band and the coloured dots of a piece.</summary>
    private SceneObject[] BuildSegments(BackgroundLineNode[] nodes)
    {
        var (top, end) = (nodes[0].Position.Y, nodes[^1].Position.Y);
        Vector2[] points = [.. nodes.Zip(nodes.Skip(1), CreateLineSegment).SelectMany(static part => part)];
        return
        [
            BuildLine(new()
            {
                Points = points, IsSmooth = true, Thickness = LineWidth,
                Colour = Theme.Colour("surface-white").WithAlpha(0.8f), IsHitTestVisible = false,
            }),
            BuildLine(new()
            {
                Points = points, IsSmooth = true, Thickness = DotSize, DotSpacing = DotGap, IsHitTestVisible = false,
                Gradient = new(90, [.. nodes.Select(
                    node => new Gradient.Stop((node.Position.Y - top) / (end - top), node.Colour))]),
            }),
        ];

        // Returns the points from one node to the next. The first point is the last one of the segment before, so it is
        // only included at the beginning.
        Vector2[] CreateLineSegment(BackgroundLineNode from, BackgroundLineNode to)
        {
            Vector2 startPoint = new(from.Position.X, end - from.Position.Y);
            Vector2 endPoint = new(to.Position.X, end - to.Position.Y);
            var part = EnableCurve ? CreateCurve(startPoint, endPoint) : [startPoint, endPoint];
            return from == nodes[0] ? part : part[1..];
        }

        SceneObject BuildLine(Line line) => new("Line")
        {
            new RectNode
            {
                Anchor = new(0.5f, 1), Pivot = new(0, 1), Position = new(0, -top), SizeDelta = new(0, end - top),
            },
            line,
        };
    }

    /// <summary>Keeps a horizontal line as wide as the page.</summary>
    private sealed class FullWidth(Line line) : Component, ISizeListener
    {
        public void SizeChanged() => line.Points = [new(0, Rect.Height / 2), new(Rect.Width, Rect.Height / 2)];

        protected override void EnableStep() => SizeChanged();
    }
}
