using Orvo.UI.Visual;

namespace Gallery;

/// <summary>A list with 10,000 rows, of which only those near the screen exist. A click selects one.</summary>
public static class ListScene
{
    private const int Count = 10_000;
    private const float RowHeight = 54;

    public static SceneObject Build()
    {
        ScrollList list = new()
        {
            Spacing = 8, Padding = new(20, 12, 20, 20),
            Collection = new Numbers
            {
                Data = [.. Enumerable.Range(1, Count)], ItemTemplate = Row.Build, ItemHeight = RowHeight,
            },
        };
        return new SceneObject("Lists")
        {
            new Canvas { ReferenceSize = new(412, 892) }, PageFrame.Background(), PageFrame.TitleBar("10,000 rows"),
            new SceneObject("List") { Anchored.Inside(0, PageFrame.TitleHeight, 0, 76), new Mask(), list },
            Segments.Build(
                ["First", "5,000", "Last"], 0, i => list.ScrollPosition = i * (Count - 1) / 2,
                Anchored.Bottom(Segments.Height, 16, 20)),
        };
    }

    private sealed class Numbers : UniformScrollListCollection<int>
    {
        protected override void RenderItem(UniformScrollListItem item, int value) => ((Row)item).Show(value);
    }

    private sealed class Row : UniformScrollListItem
    {
        private readonly TextLabel _title = Tirro.UI.Parts.Label("", "Title 2", vertical: VerticalAlignment.Middle);
        private readonly Icon _icon = new() { Colour = Theme.Colour("action-primary") };
        private readonly RoundedImage _ground = new()
        {
            Radius = 16, Shadow = Theme.Elevation("1"), BorderColour = Theme.Colour("accent1"),
        };

        public static SceneObject Build()
        {
            Row row = new();
            return new("Row")
            {
                new LayoutElement { Flexible = new(1, -1) }, row._ground, row,
                new Button { Clicked = { () => row.Selected = true } },
                new SceneObject("Icon") { Anchored.Left(14, 24, 24), row._icon },
                new SceneObject("Title") { Anchored.Inside(52, 0, 16, 0), row._title },
            };
        }

        public void Show(int number)
        {
            _title.Text = $"Row {number}";
            _icon.Shape = Theme.Icon(number % 3 == 1 ? "songs" : "ukulele");
        }

        protected override void OnSelectionStateChanged(bool selected) => _ground.Border = selected ? 2 : 0;
    }
}
