using System.Diagnostics;
using System.Numerics;

namespace Backend;

/// <summary>A device that is connected, as the cloud knows it.</summary>
internal sealed class Caller(Outbox outbox)
{
    private const long Day = 24 * 60 * 60 * 1000;

    /// <summary>So many times as long as others had to wait for somebody, that counts. A learner takes far less than a
    /// thousandth of the time.</summary>
    private const int Memory = 1000;

    private readonly CancellationTokenSource _left = new();
    private Task _before = Task.CompletedTask;
    private Task _lastChange = Task.CompletedTask;
    private long _forgottenAt;

    /// <summary>Brings the device what the cloud tells it, in order.</summary>
    public event Action<string, object?>? Told;

    /// <summary>Where the mails go that it asks for.</summary>
    public Outbox Outbox => outbox;

    /// <summary>Where it calls from; empty for this process.</summary>
    public string Address { get; init; } = "";

    public bool IsHere => Address.Length == 0;

    /// <summary>Whoever runs the cloud may publish, and write to everybody.</summary>
    public bool IsOperator { get; init; }

    /// <summary>Only the device itself can prove to be this one. Messages find it by this, and others may know
    /// it.</summary>
    public string Token { get; set; } = "";

    /// <summary>Whose numbers its lasting calls have.</summary>
    public string Journal { get; set; } = "";

    /// <summary>One of these could not be made yet. The device comes again with all that have no answer, in order, so
    /// none may overtake it.</summary>
    public bool HasToWait { get; set; }

    /// <summary>It has gone, and hears no answer any more.</summary>
    public bool HasLeft => _left.IsCancellationRequested;

    /// <summary>The code that keeps its user signed in.</summary>
    public string Session { get; set; } = "";

    public CloudUser? User { get; set; }

    public string? Uid => User?.Uid;

    /// <summary>What it listens to, by its own numbers.</summary>
    public Dictionary<long, Subscription> Subscriptions { get; } = [];

    /// <summary>What was sent before is for a device only if it is known since then.</summary>
    public long FirstMessage { get; set; }

    /// <summary>None until somebody there listens to messages.</summary>
    public HashSet<string>? Topics { get; set; }

    /// <summary>Something that it has asked for takes a while, and all else waits for that. From any thread.</summary>
    public bool IsBusy => !Volatile.Read(ref _before).IsCompleted;

    /// <summary>How long others had to wait for what it has asked lately.</summary>
    private TimeSpan Taken => Stopwatch.GetElapsedTime(
        0, Math.Max(0, Interlocked.Read(ref _forgottenAt) - Stopwatch.GetTimestamp()) / Memory);

    /// <summary>Somebody makes thousands of accounts within minutes, but not before they begin to. From any
    /// thread.</summary>
    public bool IsKnown(long now) => now - (User?.CreatedMilliseconds ?? now) > Day;

    /// <summary>Whoever nobody knows has turns with those who have taken about as much time as they: a few calls don't
    /// wait for thousands of connections that ask all the time. From any thread.</summary>
    public string TurnAt(long now) =>
        IsKnown(now) && Uid is { } uid ? uid : $"/{BitOperations.Log2(1 + (uint)Taken.TotalMilliseconds)}";

    /// <summary>It wants to change something, after all that it has wanted before.</summary>
    public void Change(Task change) => _lastChange = change;

    public bool IsChanging => !_lastChange.IsCompleted;

    /// <summary>Whoever writes and then reads finds what they have written.</summary>
    public async Task<bool> EndChangesAsync()
    {
        await _lastChange.ConfigureAwait(
            ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        return true;
    }

    public T Take<T>(Func<T> work)
    {
        var start = Stopwatch.GetTimestamp();
        try
        {
            return work();
        }
        finally
        {
            Interlocked.Exchange(
                ref _forgottenAt, Math.Max(_forgottenAt, start) + Memory * (Stopwatch.GetTimestamp() - start));
        }
    }

    /// <summary>Whatever the caller asks next is answered after this.</summary>
    public async Task<T> InTurn<T>(Task<T> answer)
    {
        TaskCompletionSource turn = new();
        _before = turn.Task;
        try
        {
            return await answer;
        }
        finally
        {
            // First this answer goes out.
            SynchronizationContext.Current?.Post(_ => turn.SetResult(), null);
        }
    }

    /// <summary>The device has gone: nobody wants to read any more what it has asked for.</summary>
    public CancellationToken Left => _left.Token;

    public void Leave() => _left.Cancel();

    /// <summary>Completes when all that was asked before is answered.</summary>
    public async Task WaitForTurnAsync()
    {
        while (!_before.IsCompleted)
            await _before.ConfigureAwait(
                ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
    }

    public void Tell(string what, object? data = null) => Told?.Invoke(what, data);

    public void RequireOperator()
    {
        if (!IsOperator)
            throw new CloudException(CloudError.PermissionDenied, "Only those who run the cloud may do that.");
    }
}
