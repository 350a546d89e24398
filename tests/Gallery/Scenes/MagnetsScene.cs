using Orvo.UI.Visual;
using static Tirro.UI.Parts;

namespace Gallery;

/// <summary>Cards that snap to the middle when they stop near it, but not during a fast fling.</summary>
public static class MagnetsScene
{
    private const int Count = 8;
    private const float CardHeight = 400;

    public static SceneObject Build()
    {
        ScrollView view = new() { Content = Anchored.Top(0), Deceleration = 0.3f };
        var margin = (892 - PageFrame.TitleHeight - CardHeight) / 2;
        return new("Magnets")
        {
            new Canvas { ReferenceSize = new(412, 892) }, PageFrame.Background(), PageFrame.TitleBar("Magnets"),
            new SceneObject("View")
            {
                Anchored.Inside(0, PageFrame.TitleHeight, 0, 0), new Mask(), view,
                new MagneticGrid
                {
                    ScrollRect = view,
                    SnapPositions = [.. Enumerable.Range(0, Count).Select(static i => i / (Count - 1f))],
                },
                new SceneObject("Cards")
                {
                    view.Content, new SizeToContent { Vertical = Fit.Preferred },
                    new VerticalGroup { Padding = new(20, margin), Spacing = 20, ForceExpand = (true, false) },
                }.With(Enumerable.Range(1, Count).Select(Card)),
            },
        };
    }

    private static SceneObject Card(int number) => new($"Card {number}")
    {
        new LayoutElement { Preferred = new(-1, CardHeight) },
        new RoundedImage
        {
            Radius = 24, Colour = Colour.FromHsv(number * 0.11f, 0.25f, 1), Shadow = Theme.Elevation("1"),
        },
        Text($"{number}", "Heading 1", RectNode.Fill(), null, HorizontalAlignment.Center, VerticalAlignment.Middle),
    };
}
