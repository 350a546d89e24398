/*
 * Checks that devices in separate operating system processes can share one cloud file. Start
 * launches the CloudPeer executable with that file and a device folder of its own, and adds the
 * process to _peers, so that disposal ends it even when an assertion has failed. The peers and
 * this process work below the node "peers", and the tests compare what both sides see there.
 */
using System.Diagnostics;

namespace Backend.Tests;

public sealed class TwoProcessTests : DevicesTest, IDisposable
{
    private readonly List<Process> _peers = [];

    /// <summary>
    /// The peers must end before the base class cleans up. An explicit implementation can't be
    /// called by its simple name, so Dispose() below is the inherited method and not a recursion.
    /// </summary>
    void IDisposable.Dispose()
    {
        foreach (var peer in _peers)
        {
            peer.Kill();
            peer.WaitForExit();
            peer.Dispose();
        }

        Dispose();
    }

    [Fact]
    public async Task TwoProcessesReceiveEachOthersChanges()
    {
        var peer = Start("peer");
        var root = (await SignedIn("here")).Database.Root.Child("peers");
        object? pong = null;
        root.Child("pong").ValueChanged += e => pong = e.Snapshot?.Value;
        // The counter is a long because Equals compares boxed values by type too: a boxed int 1
        // would never equal the long 1.
        for (var i = 1L; i <= 5; i++)
        {
            await root.Child("ping").SetValueAsync(i);
            await Until(() => Equals(pong, i));
        }
    }

    [Fact]
    public async Task KillingAProcessKeepsCommittedWritesComplete()
    {
        var root = (await SignedIn("here")).Database.Root.Child("peers");
        var (counted, told) = (0L, 0L);
        for (var round = 0; round < 5; round++)
        {
            var peer = Start($"peer{round}");
            var last = 0L;
            // A line that isn't a number, such as the null at the end of the output, keeps the
            // last value.
            peer.OutputDataReceived += (_, line) => last = long.TryParse(line.Data, out var n) ? n : last;
            peer.BeginOutputReadLine();
            // This process writes the same nodes at the same time.
            for (; last < 20 + round * 7; counted++)
                await root.Child("count").RunTransaction(count => TransactionResult.Success((long)(count ?? 0L) + 1));
            peer.Kill();
            // This also waits until the redirected output is read to its end, so last is final
            // from here on.
            await peer.WaitForExitAsync();

            var after = await root.GetValueAsync();
            Assert.Equal(after.Child("left").Value, after.Child("right/deep").Value);
            Assert.InRange((long)after.Child("left").Value!, last, last + 1);
            told += last;
            // The killed process may have committed one more write than it reported.
            Assert.InRange((long)after.Child("count").Value!, counted + told, counted + told + round + 1);
        }
    }

    [Fact]
    public async Task ADeviceCanStartWhileAnotherWrites()
    {
        Directory.CreateDirectory(Path.Combine(Folder, "content"));
        File.WriteAllText(Path.Combine(Folder, "content", "configuration.json"), "{}");
        var node = (await SignedIn("busy")).Database.Root.Child("busy");
        using CancellationTokenSource end = new();
        var writing = Task.Run(async () =>
        {
            for (var i = 0L; !end.IsCancellationRequested; i++)
                await node.SetValueAsync(i);
        });
        for (var i = 0; i < 20; i++)
            Open($"device{i}");
        await end.CancelAsync();
        // Awaiting the task rethrows an exception of any write.
        await writing;
    }

    private Process Start(string device)
    {
        var peer = Process.Start(new ProcessStartInfo(
            Path.Combine(AppContext.BaseDirectory, OperatingSystem.IsWindows() ? "CloudPeer.exe" : "CloudPeer"),
            [CloudFile, Path.Combine(Folder, device)])
        {
            RedirectStandardOutput = true,
        })!;
        _peers.Add(peer);
        return peer;
    }
}
