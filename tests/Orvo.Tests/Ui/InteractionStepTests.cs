using Orvo.UI.Visual;

namespace Orvo.Tests.Ui;

public sealed class InteractionStepTests : StageTest
{
    [Fact]
    public void StepsFollowOneAnotherAndSomeAreSkipped()
    {
        InteractionStep first = new(), last = new(), middle = new() { Skip = true, NextStep = { () => last.Enter() } };
        SimpleButton button = new();
        Show(
            new SceneObject("First") { At(0, 0, 200, 200), first }, new SceneObject("Middle", active: false) { middle },
            new SceneObject("Last", active: false) { last },
            new SceneObject("Next")
            {
                At(0, 300, 200, 50), new Touchable(), button,
                new NavigationButton { NavigateFrom = first, NavigateTo = middle },
            });
        Host.Click("Next");
        Host.Step();
        Assert.Equal((false, false, true), (first.Object.Active, middle.Object.Active, last.Object.Active));
    }
}
