/*
 * Finds out what a change costs when a thousand devices listen to the same node, first with 1
 * entry and then with 1000. For each size it measures changing a single entry, and then writing
 * the whole node again. A change counts as done when all devices have been notified. At last it
 * measures the deletion of accounts while the devices listen to nodes of their own, too.
 */
using System.Globalization;
using Backend;

namespace Figures;

/// <summary>Measures a node with listeners on all devices. Goal: the cost of changing an entry doesn't depend on the
/// node's size.</summary>
internal static class ListenersFigures
{
    private const int Changes = 5;

    /// <summary>Arguments: [devices]</summary>
    public static async Task Print(string[] args)
    {
        // Anything but exactly one argument means 1000 devices.
        var devices = args is [var number] ? int.Parse(number, CultureInfo.InvariantCulture) : 1000;
        await using var server = await MeasuredServer.StartAsync();
        var all = await MeasuredServer.ConnectAsync(devices);
        using var somebodyElse = await MeasuredServer.ConnectFromOtherAddressAsync();
        foreach (var entries in new[] { 1, 1000 })
        {
            var node = $"news{entries}";
            SortedDictionary<string, object> content = new(
                Enumerable.Range(0, entries).ToDictionary(static i => $"entry{i}", static i => (object)(long)i));
            // Written before anyone listens, so that this first content isn't taken for one of the
            // measured changes.
            await all[0].WriteAsync(node, content);
            foreach (var device in all)
                await device.ListenAsync(node);
            await server.MeasureAsync(
                $"{devices} hear a change, of {entries} entries", somebodyElse,
                () => ChangeAsync($"{node}/entry0", static i => (long)-i), Changes);
            // Sends all entries, though only entry0 differs from the previous write.
            await server.MeasureAsync(
                $"{devices} hear of {entries} new entries", somebodyElse,
                () => ChangeAsync(node, i => new SortedDictionary<string, object>(content) { ["entry0"] = -i }),
                Changes);

            async Task ChangeAsync(string path, Func<long, object> value)
            {
                for (var i = 1; i <= Changes; i++)
                {
                    // The tasks must exist before the write, or a quick notification would be
                    // missed and WhenAll would wait in vain.
                    var heard = all.ConvertAll(static device => device.WaitForNotification());
                    await all[0].WriteAsync(path, value(i));
                    await Task.WhenAll(heard);
                }
            }
        }

        foreach (var device in all)
        {
            for (var i = 0; i < 8; i++)
                await device.ListenAsync($"{device.OwnPath}/node{i}");
        }

        // One account for each deletion, as Changes also divides the measured processor time.
        var leaving = await MeasuredServer.ConnectAsync(Changes);
        await server.MeasureAsync($"an account is deleted, where {devices} listen", somebodyElse, async () =>
        {
            foreach (var device in leaving)
                await device.CallAsync(nameof(Accounts.DeleteAsync), null);
        }, Changes);
        leaving.ForEach(static device => device.Dispose());
        all.ForEach(static device => device.Dispose());
    }
}
