using Tirro.Browser;
using Tirro.UI;

namespace Tirro.Learning;

/// <summary>A station of the path: its card's place beside the middle and down the list, and what it is about. Where
/// there is no card the way only comes by.</summary>
internal readonly record struct BackgroundLineNode(Vector2 Place, string Type, bool IsLocked, bool HasCard = true)
{
    public Colour Colour => PathColours.Line(IsLocked ? "learn_module_locked" : Type);
}

/// <summary>The way from card to card, behind them. Its colour changes from one station to the next.</summary>
internal sealed partial class LearnBackgroundLine
{
    private const float Width = 16;
    private const float DotSize = 6;
    private const float DotGap = 15;
    private const int Steps = 6;

    /// <summary>Stands among the cards, so that it scrolls with them.</summary>
    public static SceneObject Build(IReadOnlyList<BackgroundLineNode> stations, bool isInColumns)
    {
        if (stations.Count > 0 && !stations.Any(static station => station.HasCard))
            Log.Warning("No LearnCard_Module or LearnCard_Diploma objects found in objectsList.");
        SceneObject way = new("Way") { Tag = CardListRenderer.TemporaryRendererTag };
        LearnBackgroundLine line = new();
        way.Add(Place.Top(0));
        way.Add(line);
        var withCards = stations.Where(static station => station.HasCard);
        return isInColumns
            ? way.With(Rows([.. withCards]).Select(Across))
            : way.With(stations.Zip(stations.Skip(1), Between).SelectMany(static lines => lines))
                .With(withCards.Select(line.NodePoint));
    }

    /// <summary>Cards side by side may differ a little in height.</summary>
    private static IEnumerable<BackgroundLineNode> Rows(BackgroundLineNode[] stations) =>
        stations.Where((station, i) => i == 0 || station.Place.Y - stations[i - 1].Place.Y > 2 * Width);

    private static SceneObject Across(BackgroundLineNode station)
    {
        Line dots = new() { Thickness = DotSize, Gap = DotGap, Colour = station.Colour, TakesHits = false };
        return new("Band")
        {
            Place.Top(Width, station.Place.Y - Width / 2), new FromEdgeToEdge(dots),
            new RoundedImage { Colour = Looks.Colour("surface-white").WithAlpha(0.8f), TakesHits = false },
            new SceneObject("Dots") { RectNode.Fill(), dots },
        };
    }

    private static SceneObject[] Between(BackgroundLineNode from, BackgroundLineNode to)
    {
        var height = to.Place.Y - from.Place.Y;
        // Leaves a card downwards, and comes to the next one from above.
        Vector2[] points =
        [
            .. Enumerable.Range(0, Steps + 1).Select(step => (float)step / Steps).Select(part => new Vector2(
                from.Place.X + (to.Place.X - from.Place.X) * part * part * (3 - 2 * part), height * (1 - part))),
        ];
        return
        [
            Draw(new()
            {
                Points = points, IsSmooth = true, Thickness = Width,
                Colour = Looks.Colour("surface-white").WithAlpha(0.8f), TakesHits = false,
            }),
            Draw(new()
            {
                Points = points, IsSmooth = true, Thickness = DotSize, Gap = DotGap,
                Gradient = new(from.Colour, to.Colour), TakesHits = false,
            }),
        ];

        SceneObject Draw(Line line) => new("Line")
        {
            new RectNode
            {
                Anchor = new(0.5f, 1), Pivot = new(0, 1), Position = new(0, -from.Place.Y), SizeDelta = new(0, height),
            },
            line,
        };
    }

    /// <summary>However wide the page is.</summary>
    private sealed class FromEdgeToEdge(Line line) : Component, ISizeChanged
    {
        public void SizeChanged() => line.Points = [new(0, Rect.Height / 2), new(Rect.Width, Rect.Height / 2)];

        protected override void EnableStep() => SizeChanged();
    }
}
