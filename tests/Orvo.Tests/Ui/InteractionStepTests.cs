/*
 * Checks how interaction steps hand over to one another: which objects end up active and which
 * events are raised. One test goes through a navigation button and a step marked to be skipped;
 * the other navigates directly while fades are still running. The local function Fading builds the
 * steps for the latter, with an animator whose fades take time.
 */
using Orvo.UI.Visual;

namespace Orvo.Tests.Ui;

public sealed class InteractionStepTests : StageTest
{
    [Fact]
    public void SkipsMarkedSteps()
    {
        // The skipped step leads on through its own NextStep listener, so the click activates the
        // last step and the middle one stays inactive.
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

    [Fact]
    public void PressingTwiceLeavesAStepOnce()
    {
        List<string?> appeared = [];
        var (first, second) = (Fading("First", isShown: true), Fading("Second", isShown: false));
        second.OnAppear.AddListener(appeared.Add);
        first.NextStep.AddListener(() => appeared.Add("next"));
        Show(first.Object, second.Object);
        first.NavigateTo(second);
        Host.Step(5);
        // Five frames into the fade the first step is still active, and this repeated call must
        // not start another transition.
        first.NavigateTo(second);
        Assert.True(first.Object.Active);
        Host.Step(20);
        Assert.Equal((false, true), (first.Object.Active, second.Object.Active));
        second.NavigateTo(first);
        Host.Step(20);
        first.Leave();
        Host.Step(5);
        first.Leave();
        Host.Step(20);
        // The return to the first step adds nothing, because only the second has an OnAppear
        // listener. Leaving twice during one fade raises NextStep once.
        Assert.Equal(["Second", "next"], appeared);

        static InteractionStep Fading(string name, bool isShown)
        {
            // With sequential transitions the step being left stays active until its fade of 0.2
            // is over, which gives the tests time for a second call.
            InteractionStep step = new() { SequentialTransitions = true };
            SceneObject shown = new(name, active: isShown) { new Group(), step };
            shown.Add(new AssetAnimationConfiguration
            {
                Asset = shown, Props = [new(PropertyType.Opacity) { AppearDuration = 0.2f, DisappearDuration = 0.2f }],
            });
            shown.Add(new SimpleAnimator { AssetAnimationContainers = [shown], ShownAtStart = isShown });
            return step;
        }
    }
}
