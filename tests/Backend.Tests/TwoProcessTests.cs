using System.Diagnostics;

namespace Backend.Tests;

public sealed class TwoProcessTests : CloudTest, IDisposable
{
    private readonly List<Process> _peers = [];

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
    public async Task TwoProcessesHearEachOther()
    {
        var peer = Start("peer");
        var root = (await SignedIn("here")).Database.Root.Child("peers");
        object? pong = null;
        root.Child("pong").ValueChanged += e => pong = e.Snapshot?.Value;
        for (var i = 1L; i <= 5; i++)
        {
            await root.Child("ping").SetValueAsync(i);
            await Until(() => Equals(pong, i));
        }
    }

    [Fact]
    public async Task AKilledProcessLosesNoCommittedWriteAndLeavesNothingHalfThere()
    {
        for (var round = 0; round < 4; round++)
        {
            var peer = Start($"peer{round}");
            var told = 0L;
            peer.OutputDataReceived += (_, line) => told = long.TryParse(line.Data, out var n) ? n : told;
            peer.BeginOutputReadLine();
            await Until(() => told > 20 + round * 7);
            peer.Kill();
            peer.WaitForExit();
            var after = await (await SignedIn($"here{round}")).Database.Root.Child("peers").GetValueAsync();
            Assert.Equal(after.Child("left").Value, after.Child("right/deep").Value);
            Assert.True((long)after.Child("left").Value! >= told);
        }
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
