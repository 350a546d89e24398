namespace Engine.Tests;

public sealed class RunningCopyTests : StageTest
{
    [Fact]
    public void ASecondStartHandsItsLinkOverAndOneAfterTheEndRuns()
    {
        var folder = Host.Folders.Data;
        List<string> links = [];
        using (var first = RunningCopy.Claim(folder, "", links.Add))
        {
            Assert.NotNull(first);
            Assert.Null(RunningCopy.Claim(folder, "tirro://song/7", links.Add));
            Assert.Null(RunningCopy.Claim(folder, "", links.Add));
            using var other = RunningCopy.Claim(Host.Folders.Cache, "", links.Add);
            Assert.NotNull(other);
        }

        using var next = RunningCopy.Claim(folder, "", links.Add);
        Assert.NotNull(next);
        Assert.Equal(["tirro://song/7", ""], links);
    }
}
