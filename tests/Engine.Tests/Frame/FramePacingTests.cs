/*
 * Checks how long the host may sleep before the next frame and what prevents it. Each test first
 * runs 60 frames so that the stage becomes idle, then adds one reason to stay awake and reads
 * Sleep, which plans anew at each call. The worker shown by the constructor is there to run
 * routines.
 */
namespace Engine.Tests;

/// <summary>The time for which a window can sleep between two frames.</summary>
public sealed class FramePacingTests : StageTest
{
    private readonly Worker _worker = new();

    public FramePacingTests() => Show(new SceneObject("Worker") { _worker });

    private double Sleep => Host.Stage.FramePacing.PlanSleep();

    [Fact]
    public void SleepsUntilTheNextScheduledCall()
    {
        Assert.Equal(0, Sleep);
        Host.Step(60);
        Assert.InRange(Sleep, 0.05, Clock.MaxDelta);
        // A condition that is still open does not keep the stage awake. The call due in 0.05 s
        // shortens the sleep, and the wait of 0.01 s, which is less than a frame, leaves none.
        _worker.StartRoutine(Steps(Wait.Until(static () => false)));
        Host.Stage.Delays.Call(0.05f, static () => { });
        Assert.InRange(Sleep, 0.03, 0.051);
        _worker.StartRoutine(Steps(Wait.UnscaledSeconds(0.01f)));
        Assert.Equal(0, Sleep);
    }

    [Fact]
    public void AnimationsAndPressedPointersPreventSleep()
    {
        // The tween and the 100 waits last longer than the 60 frames that follow. Each cause is
        // ended before the next begins, so every 0 has a single reason.
        var tween = Page.Rect.TweenAnchorMin(new(0, 0), 100);
        Host.Step(60);
        Assert.Equal(0, Sleep);
        tween.Kill();
        var routine = _worker.StartRoutine(Steps([.. Enumerable.Repeat(Wait.NextFrame, 100)]));
        Host.Step(60);
        Assert.Equal(0, Sleep);
        routine.Stop();
        Host.Stage.Pointers.Post(new(PointerPhase.Pressed, default));
        Host.Step(60);
        Assert.Equal(0, Sleep);
        Host.Stage.Pointers.Post(new(PointerPhase.Released, default));
        Host.Step(60);
        Assert.NotEqual(0, Sleep);
    }

    [Fact]
    public void APostFromAnotherThreadWakesItOnce()
    {
        var calls = 0;
        Host.Stage.FramePacing.WakeHost = () => calls++;
        Host.Step(60);
        // Has to be read here, since the new thread has no context of its own.
        var context = SynchronizationContext.Current!;
        Thread other = new(() =>
        {
            context.Post(static _ => { }, null);
            context.Post(static _ => { }, null);
        });
        other.Start();
        other.Join();
        // The second post finds a frame already requested and does not wake the host again. Join
        // makes sure that both posts have happened.
        Assert.Equal((1, true), (calls, Host.Stage.FramePacing.IsFrameRequested));
        Host.Step();
        Assert.Equal((false, 0), (Host.Stage.FramePacing.IsFrameRequested, Sleep));
    }

    private static IEnumerator<Wait> Steps(params IEnumerable<Wait> steps) => steps.GetEnumerator();

    private sealed class Worker : Behaviour;
}
