namespace CloudServer;

/// <summary>Logs why devices have to repeat their calls later. Each reason is logged at most once a minute, with the
/// number of times, since on a full disk all devices try again every few seconds.</summary>
internal sealed class DelayLog
{
    private static readonly TimeSpan Interval = TimeSpan.FromMinutes(1);

    private readonly Lock _lock = new();

    /// <summary>How often each reason was reported since it was last logged.</summary>
    private readonly Dictionary<string, int> _countsByReason = [];

    public void Report(string reason)
    {
        lock (_lock)
        {
            if (!_countsByReason.TryAdd(reason, 0))
            {
                _countsByReason[reason]++;
                return;
            }
        }

        Log.Warning($"[Server] A device has to wait: {reason}");
        LogRepetitionsAsync(reason).LogErrors();
    }

    private async Task LogRepetitionsAsync(string reason)
    {
        while (true)
        {
            await Task.Delay(Interval).ConfigureAwait(false);
            int times;
            lock (_lock)
            {
                times = _countsByReason[reason];
                if (times == 0)
                    _countsByReason.Remove(reason);
                else
                    _countsByReason[reason] = 0;
            }

            if (times == 0)
                return;
            Log.Warning($"[Server] Within a minute, devices had to wait {times} times: {reason}");
        }
    }
}
