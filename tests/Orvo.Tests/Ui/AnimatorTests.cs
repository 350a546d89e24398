/*
 * Steps panel animations frame by frame and compares position, opacity, scale and callbacks with
 * the expected state. Add equips the shared _panel with a configuration, a SimpleAnimator and
 * further components and then shows it. Durations are in seconds at 60 steps each.
 */
namespace Orvo.Tests.Ui;

public sealed class AnimatorTests : StageTest
{
    private readonly List<string> _events = [];
    private readonly SceneObject _panel = new("Panel") { At(20, 100, 200, 100), new Group() };

    private SimpleAnimator Add(params IEnumerable<Component> more)
    {
        // Hiding takes 0.3 seconds, or 18 steps. The fade waits 0.2 seconds and lasts 0.1, so it
        // ends together with the movement.
        _panel.Add(new AssetAnimationConfiguration
        {
            Asset = _panel,
            Props =
            [
                new(PropertyType.AnchorX, -300) { AppearDuration = 0.3f, DisappearDuration = 0.3f },
                new(PropertyType.Opacity) { AppearDuration = 0.1f, DisappearDelay = 0.2f, DisappearDuration = 0.1f },
            ],
        });
        SimpleAnimator animator = new() { AssetAnimationContainers = [_panel], ShownAtStart = true };
        _panel.Add(animator);
        foreach (var part in more)
            _panel.Add(part);
        Show(_panel);
        return animator;
    }

    private (float X, float Alpha) PositionAndAlpha => (_panel.Rect.Position.X, _panel.Get<Group>()!.Alpha);

    [Fact]
    public void HidesAndShowsAPanel()
    {
        var animator = Add();
        Assert.Equal((20, 1), PositionAndAlpha);
        // The panel is already shown, so this callback is due without an animation.
        animator.Appear(() => _events.Add("was there"));
        animator.Disappear(() => _events.Add("gone"));
        Host.Step(10);
        Assert.True(animator.IsAnimating);
        Host.Step(15);
        Assert.Equal((-300, 0), PositionAndAlpha);
        animator.Appear(() => _events.Add("never"));
        Host.Step(5);
        // Interrupts the appearance after 5 of its 18 steps, so the callback of the interrupted
        // call must never run.
        animator.Disappear(() => _events.Add("gone again"));
        Host.Step(25);
        Assert.Equal((-300, 0), PositionAndAlpha);
        animator.AppearImmediate();
        Assert.Equal((20, 1), PositionAndAlpha);
        Assert.Equal(["was there", "gone", "gone again"], _events);
    }

    [Fact]
    public void DeactivatesAnObjectOnceItIsHidden()
    {
        AssetAnimatorSceneObjectActivator activator = new();
        Add(activator);
        activator.Disappear();
        Host.Step(10);
        // The object stays active while it is still moving out; deactivating it at once would cut
        // the animation short.
        Assert.True(_panel.Active);
        Host.Step(15);
        Assert.False(_panel.Active);
        activator.Appear();
        // Appearing works the other way round: the object is active before the first step.
        Assert.True(_panel.Active);
        Host.Step(25);
        Assert.Equal((20, 1), PositionAndAlpha);
        activator.Disappear();
        Host.Step(5);
        activator.AppearImmediate();
        Assert.Equal((true, (20, 1)), (_panel.Active, PositionAndAlpha));
    }

    [Fact]
    public void SynchronisesPulsesAndRestoresTheScale()
    {
        // The differing amplitude would show if the follower kept its own settings instead of
        // those of the panel's animator.
        ActivityPulseAnimator other = new() { AmplitudeMax = 5 };
        SceneObject follower = new("Follower") { new RectNode { Scale = new(0.5f) }, other };
        _panel.Add(new ActivityPulseAnimator { AmplitudeMin = 0.9f, AmplitudeMax = 1.1f, SyncAnimations = [other] });
        Show(_panel, follower);
        Host.Step(29);
        Assert.Equal(1.1f, _panel.Rect.Scale.X, 0.01f);
        Assert.Equal(_panel.Rect.Scale, follower.Rect.Scale);
        follower.Active = false;
        // Deactivating the follower brings back the scale it had before the pulse.
        Assert.Equal(0.5f, follower.Rect.Scale.X);
    }
}
