/*
 * Blocks a SoundThread with a wait on an event to check that work offered meanwhile is dropped,
 * not queued, and that it accepts work again after the event is set.
 */
namespace Engine.Tests;

public sealed class SoundServerTests
{
    [Fact]
    public void OneThatHangsIsAskedNothingMoreUntilItAnswers()
    {
        SoundThread server = new();
        using ManualResetEventSlim goesOn = new();
        var isAsked = false;
        Assert.False(server.TryRun(goesOn.Wait));
        Assert.False(server.TryRun(() => isAsked = true));
        Assert.True(server.IsLate);
        Assert.False(server.HasCaughtUp());

        goesOn.Set();
        Assert.True(SpinWait.SpinUntil(server.HasCaughtUp, -1));
        Assert.False(isAsked);
        // The recovery is reported once: true above, false from then on.
        Assert.False(server.HasCaughtUp());
        server.Begin(() => isAsked = true);
        SpinWait.SpinUntil(() => isAsked);
    }
}
