/*
 * Shows a tooltip from a template built here, and checks its text, place and scale after 30 steps,
 * and that it has gone after 180 more.
 */
using Tirro.UI;

namespace Pages.Tests;

public sealed class TooltipTests : StageTest
{
    [Fact]
    public void ATooltipClosesByItself()
    {
        TextLabel label = new();
        Template<Tooltip> template = () => new("Tip") { new Group(), new Tooltip { TextComponent = label }, label };
        var tip = Tooltip.Show(template, Page, "Songs with singing", new(100, 300));
        Show();
        Host.Step(30);
        Assert.Equal("Songs with singing", label.Text);
        Assert.Equal((new Vector2(100, 300), Vector2.One), (tip.Rect.WorldPosition, tip.Rect.Scale));
        Host.Step(180);
        Assert.False(tip.Exists);
    }
}
