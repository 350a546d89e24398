/*
 * Opens a message popup in windows of three sizes and checks that it takes the same share of the
 * width in each.
 */
using Orvo.UI;
using Tirro.UI;

namespace Tirro.Tests.Start;

public sealed class MainSceneTests : CloudTest
{
    [Theory]
    [InlineData(231, 500)]
    [InlineData(412, 892)]
    [InlineData(820, 1180)]
    public void PopupsFitEveryWindowAsThePagesDo(int width, int height)
    {
        Host.Resize(width, height);
        Startup.Begin(Host.Stage, Cloud);
        Host.StepUntil(() => PopupManager.Instance is not null);
        var popup = MessagePopup.Build("Delete this playlist?", "The songs in it stay where they are.", new(), "Yes", "No");
        PopupManager.Instance!.Enqueue(popup);
        Host.Step(90);
        var corners = popup.Rect.WorldCorners();
        // The share is 360/412, about 0.874, compared to three decimals: a window 231 wide needs a
        // popup about 202 wide.
        Assert.Equal(360f / 412, (corners[2].X - corners[0].X) / width, 3);
    }
}
