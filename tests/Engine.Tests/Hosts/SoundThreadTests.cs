/*
 * Holds up a SoundThread with an unset event and checks that calls made meanwhile are skipped for
 * good, until TryCatchUp has returned true.
 */
namespace Engine.Tests;

public sealed class SoundThreadTests
{
    [Fact]
    public void SkipsCallsWhileTheSoundSystemHangs()
    {
        SoundThread thread = new();
        using ManualResetEventSlim answered = new();
        var hasRun = false;
        Assert.False(thread.TryRun(answered.Wait));
        Assert.False(thread.TryRun(() => hasRun = true));
        Assert.True(thread.IsLate);
        Assert.False(thread.TryCatchUp());

        answered.Set();
        Assert.True(SpinWait.SpinUntil(thread.TryCatchUp, -1));
        Assert.False(hasRun);
        Assert.False(thread.TryCatchUp());
        // Succeeds since the catch-up above has ended the late state.
        thread.StartUnlessBusy(() => hasRun = true);
        SpinWait.SpinUntil(() => hasRun);
    }
}
