namespace CloudServer;

/// <summary>Logs why devices have to repeat their calls later. Each reason is logged at most once a minute, with the
/// number of times, since on a full disk all devices try again every few seconds.</summary>
internal sealed class DelayLog
{
    private static readonly TimeSpan Interval = TimeSpan.FromMinutes(1);

    private readonly Lock _lock = new();

    /// <summary>How often each reason was reported since it was last logged.</summary>
    private readonly Dictionary<string, int> _timesSince = [];

    public void Report(string reason)
    {
        lock (_lock)
        {
            if (!_timesSince.TryAdd(reason, 0))
            {
                _timesSince[reason]++;
                return;
            }
        }

        Log.Warning($"[Server] A device has to wait: {reason}");
        RepeatAsync(reason).LogErrors();
    }

    private async Task RepeatAsync(string reason)
    {
        while (true)
        {
            await Task.Delay(Interval).ConfigureAwait(false);
            int times;
            lock (_lock)
            {
                times = _timesSince[reason];
                if (times == 0)
                    _timesSince.Remove(reason);
                else
                    _timesSince[reason] = 0;
            }

            if (times == 0)
                return;
            Log.Warning($"[Server] Within a minute, devices had to wait {times} times: {reason}");
        }
    }
}
