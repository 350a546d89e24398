namespace Engine.Tests;

public sealed class SoundServerTests
{
    [Fact]
    public void OneThatHangsIsAskedNothingMoreUntilItAnswers()
    {
        SoundServer server = new();
        using ManualResetEventSlim goesOn = new();
        var isAsked = false;
        Assert.False(server.Ask(goesOn.Wait));
        Assert.False(server.Ask(() => isAsked = true));
        Assert.True(server.IsLate);
        Assert.False(server.CatchesUp());

        goesOn.Set();
        Assert.True(SpinWait.SpinUntil(server.CatchesUp, -1));
        Assert.False(isAsked);
        Assert.False(server.CatchesUp());
        server.Begin(() => isAsked = true);
        SpinWait.SpinUntil(() => isAsked);
    }
}
