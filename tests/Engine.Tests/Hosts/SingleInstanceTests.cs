/*
 * Checks how SingleInstance shares a folder between starts: the first claim gets an instance,
 * later ones return null and leave their link as a file in the inbox, and the holder takes these
 * files in through the callback given to ReceiveLinks. Disposing the holder frees the folder for
 * the next claim.
 */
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
            // Another user of the computer who could read the file could lock it, too.
            if (!OperatingSystem.IsWindows())
            {
                // Unix file modes are not supported on Windows, hence the condition.
                var mode = File.GetUnixFileMode(Path.Combine(folder, SingleInstance.LockFileName));
                Assert.False(mode.HasFlag(UnixFileMode.OtherRead));
            }

            // A second instance starts while the first one initializes.
            SingleInstance? second = null;
            var start = Task.Run(() => second = SingleInstance.Claim(folder, "tirro://song/7"));
            // A file in the inbox proves that the link was left before ReceiveLinks is called, so
            // the test covers links that had to wait.
            Host.WaitUntil(() => Directory.GetFiles(Path.Combine(folder, "links")).Length > 0);
            first.ReceiveLinks((link, _) =>
            {
                links.Add(link);
                return true;
            });
            Host.Wait(start);
            Assert.Null(second);
            Assert.Null(SingleInstance.Claim(folder, ""));
            using var other = SingleInstance.Claim(Host.Folders.Cache, "");
            Assert.NotNull(other);
        }

        using var next = SingleInstance.Claim(folder, "");
        Assert.NotNull(next);
        Assert.Equal(["tirro://song/7", ""], links);
    }

    [Fact]
    public void ALinkThatCannotBeReadHoldsUpNoLaterOne()
    {
        // Both files exist before the claim, and the broken one comes first by name.
        var inbox = Directory.CreateDirectory(Path.Combine(Host.Folders.Data, SingleInstance.InboxName)).FullName;
        // Names have the time, an id and the link; the first link was cut.
        File.WriteAllText(Path.Combine(inbox, "1-a-!"), "");
        File.WriteAllText(Path.Combine(inbox, "2-b"), "\ntirro://song/7");
        List<string> links = [];
        using var instance = SingleInstance.Claim(Host.Folders.Data, "")!;
        instance.ReceiveLinks((link, _) =>
        {
            links.Add(link);
            return true;
        });
        Host.WaitUntil(() => Directory.GetFiles(inbox).Length == 0);
        // Looks at the last link alone, so it does not matter whether the cut file yields one too.
        Assert.Equal("tirro://song/7", links[^1]);
    }
}
