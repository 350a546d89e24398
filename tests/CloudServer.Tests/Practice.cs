/*
 * Load generator for tests. RunAsync runs one writing loop per device until End is called, and
 * CheckAsync then compares the server's data with the rounds counted for that device. A round logs
 * an event, writes a numbered child and raises a counter in a transaction, so a lost or repeated
 * change breaks a comparison. Await RunAsync after End and before CheckAsync, or the rounds still
 * change during the check.
 */
using Backend;

namespace CloudServer.Tests;

/// <summary>Writes continuously from several devices, in three ways that reveal lost and repeated changes.</summary>
internal sealed class Practice(IReadOnlyList<Cloud> devices)
{
    private readonly int[] _rounds = new int[devices.Count];
    private volatile bool _isOver;

    public int Rounds => _rounds.Sum();

    /// <summary>Writes until the end, and waits for all answers.</summary>
    public Task RunAsync() => Task.WhenAll(devices.Select(PractiseAsync));

    public void End() => _isOver = true;

    public async Task CheckAsync()
    {
        foreach (var (i, device) in devices.Index())
        {
            var mine = await Mine(device).GetValueAsync();
            Assert.Equal((long)_rounds[i], mine.Child("count").Value ?? 0L);
            Assert.Equal(
                Enumerable.Range(0, _rounds[i]).Select(static n => (object)(long)n),
                mine.Child("played").Children.Select(static c => c.Value));
            var records = await device.Recorder.ReadAsync(100_000);
            Assert.Equal(
                Enumerable.Range(0, _rounds[i]), records.Select(static r => r.Parameters["n"].AsInt).Reverse());
        }
    }

    /// <summary>
    /// Devices need users of their own here, since CheckAsync expects a user's count to equal the
    /// rounds of a single device.
    /// </summary>
    private static DatabaseReference Mine(Cloud device) =>
        device.Database.Root.Child($"v1/users/{device.Accounts.CurrentUser!.Uid}");

    private async Task PractiseAsync(Cloud device, int index)
    {
        for (; !_isOver; _rounds[index]++)
        {
            var n = _rounds[index];
            device.Recorder.LogEvent("song_play", [new("n", n)]);
            var written = Mine(device).Child($"played/{n}").SetValueAsync(n);
            await Mine(device).Child("count").RunTransaction(
                static count => TransactionResult.Success((long)(count ?? 0L) + 1));
            await written;
        }
    }
}
