using Orvo.UI.Visual;
using Orvo.UI.Visual.ButtonGroups;

namespace Spare.Tests;

public sealed class ControlTests : StageTest
{
    [Fact]
    public void BarsFitTheHeightOfTheirChart()
    {
        BarChart chart = new() { BarTemplate = MakeBar };
        Show(new SceneObject("Chart")
        {
            At(0, 0, 300, 200), new HorizontalGroup { ForceExpand = (false, true) }, chart,
        });
        chart.DisplayValues([new Day(0), new Day(50), new Day(100), new Day(100, Animated: true)]);
        Host.Step();
        Assert.Equal([20, 110, 200, 20], Heights());
        Host.Step(200);
        Assert.Equal([20, 110, 200, 200], Heights());
        chart.Rect.Height = 100;
        Host.Step();
        Assert.Equal([20, 60, 100, 100], Heights());

        IEnumerable<float> Heights() =>
            chart.Object.GetAllBelow<Bar>().Select(static bar => MathF.Round(bar.GraphicSize));

        static SceneObject MakeBar()
        {
            Bar bar = new() { Label = new(), BarGraphic = new RoundedImage(), BarGraphicWrap = RectNode.Fill() };
            return new("Bar")
            {
                new LayoutElement { Preferred = new(20, 0) }, bar, new SceneObject("Number") { bar.Label },
                new SceneObject("Wrap") { bar.BarGraphicWrap, new SceneObject("Filled") { bar.BarGraphic } },
            };
        }
    }

    private sealed record Day(int Value, bool Animated = false) : IBarChartValue
    {
        public int Value { get; set; } = Value;
        public bool Highlighted { get; set; }
        public bool Animated { get; set; } = Animated;
    }

    [Fact]
    public void AGroupHasOneSelectedItem()
    {
        SelectableItem Item(string id) => new() { Id = id, NormalItem = new("Normal"), SelectedItem = new("Selected") };
        SelectableItem a = Item("a"), b = Item("b");
        SelectableItemsGroup group = new();
        Show(new SceneObject("Group") { group, new SceneObject("A") { a }, new SceneObject("B") { b } });
        group.SelectItem("a");
        group.SelectedId.Value = "b";
        Assert.Equal(("b", false, true), (group.SelectedId.Value, a.Selected, b.Selected));
        a.Selected = true;
        Assert.Equal(("a", false), (group.SelectedId.Value, b.Selected));
        group.SelectedId.Value = "none";
        Assert.False(a.Selected);
    }
}
