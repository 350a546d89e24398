/*
 * Gives tests a CloudCore on a thread of its own and callers with made-up addresses, whose calls
 * go straight to the dispatcher. A test begins a cloud, creates callers and asks on their behalf.
 */
using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

/// <summary>Calls the cloud from any address, without real connections.</summary>
public abstract class CallersTest : DevicesTest
{
    internal CloudOptions DefaultOptions => new(CloudFile, Folder);

    /// <summary>
    /// The thread has to be started first, as the core is created with it.
    /// </summary>
    internal static CloudCore Begin(CloudOptions options)
    {
        CloudThread thread = new();
        thread.Start();
        return CloudCore.Create(Backend.CloudFile.Open(options.Location, out _), options, thread);
    }

    /// <summary>
    /// Without a device, callers from one address share a token.
    /// </summary>
    internal Caller From(string address, string? device = null) =>
        new(new Outbox(Path.Combine(Folder, "outbox")))
        {
            NetworkAddress = address, DeviceToken = device ?? $"at {address}",
        };

    /// <summary>Calls a function on the cloud's thread.</summary>
    internal static async Task<object?> Ask(
        CloudCore cloud, Caller caller, string call, params (string Name, object? Value)[] data) =>
        await await cloud.RunAsync(() => cloud.Dispatcher.AnswerAsync(caller, call, new(CallData.CreateMap(data))));
}
