namespace Engine.Tests;

public sealed class SoundThreadTests
{
    [Fact]
    public void OneThatHangsIsAskedNothingMoreUntilItAnswers()
    {
        SoundThread thread = new();
        using ManualResetEventSlim goesOn = new();
        var isAsked = false;
        Assert.False(thread.TryRun(goesOn.Wait));
        Assert.False(thread.TryRun(() => isAsked = true));
        Assert.True(thread.IsLate);
        Assert.False(thread.HasCaughtUp());

        goesOn.Set();
        Assert.True(SpinWait.SpinUntil(thread.HasCaughtUp, -1));
        Assert.False(isAsked);
        Assert.False(thread.HasCaughtUp());
        thread.Start(() => isAsked = true);
        SpinWait.SpinUntil(() => isAsked);
    }
}
