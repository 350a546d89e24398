using Backend;
using Modules.Init;

namespace Ostra.Cloud.Firebase;

/// <summary>Writes changes of the learner's profile. Changes that were made offline are merged with those of other
/// devices. Failed writes are repeated with growing pauses, and once more as the program ends. Used on the main thread
/// only.</summary>
internal sealed class ProfileWriter : IDisposable
{
    private const int MaxBackoffSeconds = 60;

    /// <summary>A write that hasn't failed within this time counts as stored on this device. Without a network, the
    /// cloud may not answer for days.</summary>
    private static readonly TimeSpan LocalStoreTimeout = TimeSpan.FromSeconds(1);

    private readonly TimeProvider _time = Stage.Running.Clock.Provider;

    /// <summary>The newest change of each node that the cloud hasn't confirmed yet, oldest first.</summary>
    private readonly List<Change> _changes = [];
    private Backoff? _backoff;

    /// <summary>The node that names the device that owns the profile, and its value while that is this
    /// device.</summary>
    public (DatabaseReference Node, string Holder)? OwnershipClaim { get; set; }

    /// <summary>Raised when a write has failed, and again each time that its repetition has failed.</summary>
    public event Action? Failed;

    /// <summary>Raised when, after a failure, everything is saved in the cloud, or on this device until there is a
    /// network.</summary>
    public event Action? Recovered;

    /// <summary>Whether a write has failed and still has to be repeated.</summary>
    public bool HasFailures => _changes.Exists(static change => change.HasFailed);

    /// <summary>Writes a node's new value, and repeats that until the value has arrived.</summary>
    /// <param name="oldValue">The node's value as far as this device knows it.</param>
    /// <param name="isEntry">Whether it is an entry of a collection, which is written or removed as a whole.</param>
    public void Write(DatabaseReference node, object? oldValue, object? value, bool isEntry = false)
    {
        Change change = new(node, oldValue, value, isEntry, OwnershipClaim)
        {
            Previous = _changes.Find(older => older.Node.Equals(node)),
        };
        _changes.RemoveAll(change.Contains);
        _changes.Add(change);
        change.Sending = Send(change);
    }

    /// <summary>Repeats failed writes at once, instead of after the pause.</summary>
    public void RetryNow() => _backoff?.EndWait();

    /// <summary>Sends everything that isn't confirmed once more, since no later attempt will follow.</summary>
    public void Dispose() => _changes.ForEach(static change => _ = SendOnDispose(change));

    private async Task Send(Change change)
    {
        change.HasFailed = false;
        change.MustResend = false;
        var outcome = await TrySend(change);
        // An earlier change of the node was still being sent, and has failed since. Its value is missing, so this one
        // is merged again.
        while (outcome is null && change.IsMergedWithLostValue)
            outcome = await TrySend(change);
        switch (outcome)
        {
            case null:
                change.Previous = null;
                // An older change of a node above is still to be sent, and would overwrite this one, which is therefore
                // sent again.
                change.MustResend = _changes.TakeWhile(older => older != change).Any(older => older.Contains(change));
                if (!change.MustResend)
                    _changes.Remove(change);
                break;
            case CloudException { Code: CloudError.Unknown or CloudError.Network or CloudError.Aborted } error:
                Log.Message($"[Profile] {change.Node.Key} is not saved yet: {error.Message}");
                change.HasFailed = true;
                break;
            case var error:
                // Repeating it wouldn't help.
                Log.Error($"[Profile] {change.Node.Key} can't be saved: {error}");
                _changes.Remove(change);
                break;
        }

        if (_backoff is null && _changes.Contains(change))
        {
            _backoff = new(1, MaxBackoffSeconds);
            RetryUntilSent(_backoff).LogErrors();
        }
    }

    private static async Task SendOnDispose(Change change)
    {
        if (await TrySend(change).ConfigureAwait(false) is { } error)
            Log.Message($"[Profile] {change.Node.Key} was not saved at the end: {error.Message}");
    }

    /// <summary>Writes a change. Returns the error instead of throwing it, since the program may end before anybody
    /// could catch it.</summary>
    private static async Task<Exception?> TrySend(Change change)
    {
        try
        {
            await change.Write().ConfigureAwait(false);
            return null;
        }
        catch (Exception error)
        {
            return error;
        }
    }

    private async Task RetryUntilSent(Backoff backoff)
    {
        while (_changes.Exists(static change => change.HasFailed || change.MustResend))
        {
            if (_changes.Exists(static change => change.HasFailed))
                Failed?.Invoke();
            await backoff.Wait(backoff.NextPause(), _time);
            await SendAll();
        }

        _backoff = null;
        Recovered?.Invoke();
    }

    /// <summary>Sends all changes in their order, and waits until each was sent, has failed, or waits for the
    /// network.</summary>
    private async Task SendAll()
    {
        foreach (var change in _changes.ToList())
        {
            if (!change.IsInFlight)
                change.Sending = Send(change);
        }

        do
        {
            await Task.WhenAny(Task.WhenAll(_changes.ConvertAll(static change => change.Sending)),
                Task.Delay(LocalStoreTimeout, _time));
        }
        while (_changes.Exists(static change => change.IsInFlight)
            && ServiceManager.GetInstance<Backend.Cloud>() is { IsConnected: true });
    }

    /// <summary>A new value of a node, until it has surely arrived in the cloud.</summary>
    private sealed class Change(
        DatabaseReference node, object? oldValue, object? value, bool isEntry,
        (DatabaseReference Node, string Holder)? claim)
    {
        private readonly string _urlPrefix = node.Url + "/";

        /// <summary>The old value with which the new one was last merged.</summary>
        private object? _sent;

        public DatabaseReference Node => node;

        /// <summary>The previous change of the same node, until it has surely arrived.</summary>
        public Change? Previous { get; set; }

        /// <summary>The old value as the cloud knows it. If the previous change has failed, that is the value before
        /// it.</summary>
        public object? KnownByCloud => Previous is { HasFailed: true } failed ? failed.KnownByCloud : oldValue;

        /// <summary>Whether it was merged with a value that never arrived.</summary>
        public bool IsMergedWithLostValue => claim is not null && !ReferenceEquals(_sent, KnownByCloud);

        public Task Sending { get; set; } = Task.CompletedTask;

        public bool IsInFlight => !Sending.IsCompleted;

        public bool HasFailed { get; set; }

        /// <summary>Whether it has to be sent again, because it arrived before an older change.</summary>
        public bool MustResend { get; set; }

        public Task Write()
        {
            if (claim is not { } currentClaim)
                return node.SetValueAsync(value);
            _sent = KnownByCloud;
            return isEntry ? node.Parent!.MergeValueAsync(
                Entry(_sent), Entry(value), currentClaim.Node, currentClaim.Holder)
                : node.MergeValueAsync(_sent, value, currentClaim.Node, currentClaim.Holder);
        }

        /// <summary>Whether the other change is about the same node, or one below it.</summary>
        public bool Contains(Change other) => other._urlPrefix.StartsWith(_urlPrefix, StringComparison.Ordinal);

        /// <summary>The collection with only this entry.</summary>
        private Dictionary<string, object?> Entry(object? content) => new() { [node.Key!] = content };
    }
}
