/*
 * Claims one data folder repeatedly to check that a later claim returns null and leaves its link
 * to the holder, and that the folder is free again once the holder is disposed.
 */
namespace Engine.Tests;

public sealed class RunningCopyTests : StageTest
{
    [Fact]
    public void ASecondStartHandsItsLinkOverAndOneAfterTheEndRuns()
    {
        var folder = Host.Folders.Data;
        List<string> links = [];
        using (var first = RunningCopy.Claim(folder, ""))
        {
            Assert.NotNull(first);
            // One that comes while the first is still beginning.
            RunningCopy? second = null;
            // Runs on a task so that this thread can go on to Follow; the wait below makes sure
            // the link is there before anyone follows.
            var start = Task.Run(() => second = RunningCopy.Claim(folder, "tirro://song/7"));
            Host.WaitUntil(() => Directory.GetFiles(Path.Combine(folder, "links")).Length > 0);
            first.Follow(link =>
            {
                links.Add(link);
                return true;
            });
            Host.WaitUntil(() => start.IsCompleted);
            Assert.Null(second);
            Assert.Null(RunningCopy.Claim(folder, ""));
            using var other = RunningCopy.Claim(Host.Folders.Cache, "");
            Assert.NotNull(other);
        }

        using var next = RunningCopy.Claim(folder, "");
        Assert.NotNull(next);
        // The empty link is from the claim that returned null in between.
        Assert.Equal(["tirro://song/7", ""], links);
    }
}
