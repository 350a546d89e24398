using Tirro.Shell;
using Tirro.UI;

namespace Spare.Tests;

/// <summary>Grids with cards of given heights, in a view of 300 × 400.</summary>
public sealed class GridContentBrowserTests : StageTest
{
    private readonly SceneObject _content = new("Cards") { Anchored.Top(0) };
    private readonly ScrollView _view;
    private readonly Context _context = new();
    private int _made;

    public GridContentBrowserTests()
    {
        _view = new() { Content = _content.Rect };
        Show([new("View") { At(0, 0, 300, 400), _view, _content }]);
    }

    private ContentItemTemplate[] Templates =>
    [
        new("known", CreateCard, 100, IsColumnItem: true), new("measured", CreateCard),
        new("wide", () => CreateCard(), 50),
        new("low", () => CreateCard(), 60, IsColumnItem: true) { FillsRow = true },
        new("high", () => CreateCard(), 90, IsColumnItem: true) { FillsRow = true },
    ];

    private SceneObject CreateCard()
    {
        _made++;
        return new("Card") { new RectNode { SizeDelta = new(10, 100) }, new Group(), new Card() };
    }

    private T Add<T>(T list) where T : CardListRenderer
    {
        _view.Object.Add(list);
        return list;
    }

    private static JsonNode PageOf(string type, params IEnumerable<string> ids) => JsonNode.Object(("content",
        JsonNode.Array(ids.Select(id => JsonNode.Object(("type", type), ("id", id))))));

    [Fact]
    public void PlacesCardsInEqualCells()
    {
        var grid = Add(new GridContentBrowserRenderer
        {
            Content = _content, VirtualizeScrollRect = _view, Templates = Templates, FixedItemSize = new(140, 150),
        });
        grid.Render(PageOf("measured", "a", "b", "c", "d", "e"), _context);
        Assert.Equal(
            [new(0, 0), new(150, 0), new(0, -160), new(150, -160), new(0, -320)],
            _content.Children.Select(static card => card.Rect.Position));
        Assert.Equal((470, new Vector2(140, 150)), (_content.Rect.Height, _content.Children[0].Rect.Size));
        var card = _content.Children[4];
        _context.Animated = true;
        grid.Render(PageOf("measured", "e", "f"), _context);
        Host.Step(60);
        Assert.Equal((Vector2.Zero, 150, 2), (card.Rect.Position, _content.Rect.Height, _content.Children.Count));
    }

    private sealed class Card : ContentItemRenderer
    {
        public override void Render(JsonNode item, IContentRenderingContext context)
        {
            if (item["id"].AsText == "broken")
                throw new FormatException();
            Object.Name = item["id"].AsText;
        }
    }

    private sealed class Context : IContentRenderingContext
    {
        public Orvo.Remoting.Storage.IAssetProvider Assets => throw new InvalidOperationException();

        public bool Animated { get; set; }
    }
}
