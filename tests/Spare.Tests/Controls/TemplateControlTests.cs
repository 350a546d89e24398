using Orvo.UI.Visual;

namespace Spare.Tests;

public sealed class TemplateControlTests : StageTest
{
    [Fact]
    public void ALineFollowsItsPointsAndSize()
    {
        Line line = new();
        BasicLineDraw drawing = new() { Line = line };
        Show(new SceneObject("Graph") { At(0, 0, 200, 100), line, drawing });
        drawing.AddPoint(new(0, 0.5f));
        drawing.AddPoint(new(2, 1));
        drawing.DrawLines();
        Assert.Equal([new(0, 50), new(200, 100)], line.Points);
        line.Rect.Size = new(100, 40);
        Host.Step();
        Assert.Equal([new(0, 20), new(100, 40)], line.Points);
        Assert.Equal(new(-25, 40), BasicLineDraw.Convert01ToPosition(new(0.25f, 1), new(100, 40)));
        RectNode hand = new();
        BasicLineDraw.LookAt(hand, new(10, 10), new(30, 10));
        Assert.Equal(-90, hand.Rotation, 3);
    }

    [Fact]
    public void ShowsOneDebugDisplay()
    {
        SceneObject Display(string name)
        {
            TextLabel label = new();
            return new(name) { label, new DebugDisplay { Label = label } };
        }

        var first = Display("First");
        Show(new SceneObject("Corner") { first, Display("Second") });
        DebugDisplay.Text = "60";
        Assert.Equal(["First"], Page.Find("Corner")!.Children.Select(static shown => shown.Name));
        Assert.Equal("60", first.Get<TextLabel>()!.Text);
        Page.Find("Corner")!.Destroy();
        Host.Step();
        Assert.Null(DebugDisplay.Text);
    }

    [Fact]
    public void AppliesAColourOrAGradient()
    {
        RoundedImage target = new();
        ColorChanger changer = new()
        {
            Option = [Colour.Black, Colour.White], GradientOption = [null, "night"], Target = target,
        };
        changer.SetColor(1);
        Assert.Same(Theme.Gradient("night"), target.Gradient);
        changer.SetColor(0);
        Assert.Equal((Colour.Black, null), (target.Colour, target.Gradient));
        changer.SetColor(5);
        Assert.Equal(Colour.Clear, target.Colour);
    }
}
