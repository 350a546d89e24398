namespace Engine.Tests;

public sealed class SingleInstanceTests : StageTest
{
    [Fact]
    public void ASecondInstancePassesItsLinkToTheFirst()
    {
        var folder = Host.Folders.Data;
        List<string> links = [];
        using (var first = SingleInstance.Claim(folder, ""))
        {
            Assert.NotNull(first);
            // One that comes while the first is still beginning.
            SingleInstance? second = null;
            var start = Task.Run(() => second = SingleInstance.Claim(folder, "tirro://song/7"));
            Host.WaitUntil(() => Directory.GetFiles(Path.Combine(folder, "links")).Length > 0);
            first.ReceiveLinks((link, _) =>
            {
                links.Add(link);
                return true;
            });
            Host.WaitUntil(() => start.IsCompleted);
            Assert.Null(second);
            Assert.Null(SingleInstance.Claim(folder, ""));
            using var other = SingleInstance.Claim(Host.Folders.Cache, "");
            Assert.NotNull(other);
        }

        using var next = SingleInstance.Claim(folder, "");
        Assert.NotNull(next);
        Assert.Equal(["tirro://song/7", ""], links);
    }
}
