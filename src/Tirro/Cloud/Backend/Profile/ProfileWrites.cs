using Backend;
using Modules.Init;

namespace Ostra.Cloud.Firebase;

/// <summary>Writes what has changed in the learner's profile. A device that was cut off while the learner went on
/// elsewhere adds to what they have done there, and overrules none of it. What fails, as on a full disk, is tried again
/// with longer and longer pauses, and once more as the program ends. Used on the main thread.</summary>
internal sealed class ProfileWrites : IDisposable
{
    private const int MaxBackoffSeconds = 60;

    /// <summary>Without a network: what this device can't keep fails sooner, and all else has no answer for
    /// days.</summary>
    private static readonly TimeSpan LocalStoreTimeout = TimeSpan.FromSeconds(1);

    private readonly TimeProvider _time = Stage.Running.Clock.Provider;

    /// <summary>The newest value of each place, oldest first, until it is written for good.</summary>
    private readonly List<Change> _changes = [];
    private Backoff? _backoff;

    /// <summary>Where the profile says which device it belongs to, and what it says while that is this one.</summary>
    public (DatabaseReference Node, string Holder)? Claim { get; set; }

    /// <summary>Something could not be saved, or still can't.</summary>
    public event Action? Failed;

    /// <summary>Everything is saved again, or kept here until there is a network.</summary>
    public event Action? Recovered;

    /// <param name="known">What the node holds as far as this device knows.</param>
    /// <param name="isEntry">Of a collection: it comes and goes as a whole.</param>
    public void Write(DatabaseReference node, object? known, object? value, bool isEntry = false)
    {
        Change change = new(node, known, value, isEntry, Claim)
        {
            Before = _changes.Find(older => older.Node.Equals(node)),
        };
        _changes.RemoveAll(change.Contains);
        _changes.Add(change);
        change.Sending = Send(change);
    }

    /// <summary>Ends the pause before the next try.</summary>
    public void RetryNow() => _backoff?.EndWait();

    /// <summary>Also what is just being sent, since nobody will be there to try again if it fails.</summary>
    public void Dispose() => _changes.ForEach(static change => _ = SendOnDispose(change));

    private async Task Send(Change change)
    {
        change.HasFailed = false;
        change.MustResend = false;
        var outcome = await TrySend(change);
        // The one before was still on its way then, and has failed since: what it held is missing.
        while (outcome is null && change.IsPartial)
            outcome = await TrySend(change);
        switch (outcome)
        {
            case null:
                change.Before = null;
                // An older one around it that is still to come would take it back: then it follows once more.
                change.MustResend = _changes.TakeWhile(older => older != change).Any(older => older.Contains(change));
                if (!change.MustResend)
                    _changes.Remove(change);
                break;
            case CloudException { Code: CloudError.Unknown or CloudError.Network or CloudError.Aborted } error:
                Log.Message($"[Profile] {change.Node.Key} is not saved yet: {error.Message}");
                change.HasFailed = true;
                break;
            case var error:
                // Another try would end the same way.
                Log.Error($"[Profile] {change.Node.Key} can't be saved: {error}");
                _changes.Remove(change);
                break;
        }

        if (_backoff is null && _changes.Contains(change))
            RetryUntilSent(_backoff = new(1, MaxBackoffSeconds)).LogErrors();
    }

    private static async Task SendOnDispose(Change change)
    {
        if (await TrySend(change).ConfigureAwait(false) is { } error)
            Log.Message($"[Profile] {change.Node.Key} was not saved at the end: {error.Message}");
    }

    /// <summary>What it fails with, if it does. The program may have ended by then, so nobody else would hear of
    /// it.</summary>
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

    private async Task RetryUntilSent(Backoff pauses)
    {
        while (_changes.Exists(static change => change.HasFailed || change.MustResend))
        {
            if (_changes.Exists(static change => change.HasFailed))
                Failed?.Invoke();
            await pauses.Wait(pauses.Next(), _time);
            await SendAll();
        }

        _backoff = null;
        Recovered?.Invoke();
    }

    /// <summary>In their order, as they were made. Then each has arrived, has failed, or waits for the network, also
    /// what has come meanwhile.</summary>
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

    private sealed class Change(
        DatabaseReference node, object? known, object? value, bool isEntry,
        (DatabaseReference Node, string Holder)? claim)
    {
        private readonly string _address = node.Address + "/";
        private object? _sent;

        public DatabaseReference Node => node;

        /// <summary>The last one of the same node, while it isn't sure to have arrived.</summary>
        public Change? Before { get; set; }

        /// <summary>What never arrived is nothing that the cloud could know.</summary>
        public object? KnownByCloud => Before is { HasFailed: true } failed ? failed.KnownByCloud : known;

        /// <summary>It was written on top of something that never arrived.</summary>
        public bool IsPartial => claim is not null && !ReferenceEquals(_sent, KnownByCloud);

        public Task Sending { get; set; } = Task.CompletedTask;

        public bool IsInFlight => !Sending.IsCompleted;

        public bool HasFailed { get; set; }

        /// <summary>It has arrived, but too early.</summary>
        public bool MustResend { get; set; }

        public Task Write()
        {
            if (claim is not { } own)
                return node.SetValueAsync(value);
            _sent = KnownByCloud;
            return isEntry ? node.Parent!.MergeValueAsync(Entry(_sent), Entry(value), own.Node, own.Holder)
                : node.MergeValueAsync(_sent, value, own.Node, own.Holder);
        }

        public bool Contains(Change other) => other._address.StartsWith(_address, StringComparison.Ordinal);

        /// <summary>The collection, as far as it is about this one.</summary>
        private Dictionary<string, object?> Entry(object? content) => new() { [node.Key!] = content };
    }
}
