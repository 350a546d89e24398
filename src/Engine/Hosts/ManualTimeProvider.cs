/*
 * Keeps time as an elapsed span that grows only in Advance; the date is that span added to Start.
 * CreateTimer hands out nested timers, which enter and leave the shared list through Change,
 * Reschedule and Dispose. The clock's lock guards that list and the due times, and callbacks run
 * on the thread that calls Advance.
 */
namespace Engine;

/// <summary>A clock for tests. It moves only when told to, and runs the timers that fall due.</summary>
public sealed class ManualTimeProvider(DateTimeOffset start) : TimeProvider
{
    private readonly Lock _lock = new();
    private readonly List<Timer> _timers = [];
    private TimeSpan _elapsed;

    public TimeZoneInfo Zone { get; set; } = TimeZoneInfo.Utc;

    /// <summary>Date and time at which the clock began. Setting it changes the date, but lets no time pass.</summary>
    public DateTimeOffset Start { get; set; } = start;

    public override TimeZoneInfo LocalTimeZone => Zone;

    /// <summary>
    /// Makes one timestamp unit one tick, so GetTimestamp needs no conversion.
    /// </summary>
    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override DateTimeOffset GetUtcNow() => Start + _elapsed;

    public override long GetTimestamp() => _elapsed.Ticks;

    public void Advance(TimeSpan step)
    {
        // Stops at each due time on the way: a step of 100 ms with a 40 ms periodic timer fires it
        // at 40 and 80, then ends at 100.
        var end = _elapsed + step;
        while (true)
        {
            Timer? next;
            lock (_lock)
            {
                next = _timers.Where(t => t.Due <= end).MinBy(t => t.Due);
                // A timer that was already due when it was created runs now.
                var now = next?.Due ?? end;
                if (now > _elapsed)
                    _elapsed = now;
                // Moves or removes the timer before its callback runs, so a Change made in the
                // callback is not overwritten.
                next?.Reschedule();
            }

            if (next is null)
                return;
            // Runs outside the lock, so a slow callback doesn't block other threads that use
            // timers.
            next.Fire();
        }
    }

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        var timer = new Timer(this, callback, state);
        // A due time of zero doesn't fire here, but in the next Advance.
        timer.Change(dueTime, period);
        return timer;
    }

    private sealed class Timer(ManualTimeProvider time, TimerCallback callback, object? state) : ITimer
    {
        private TimeSpan _period;

        public TimeSpan Due { get; private set; }

        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
            lock (time._lock)
            {
                // Removing first keeps the timer in the list at most once. An infinite due time
                // leaves it out, which stops it.
                time._timers.Remove(this);
                _period = period;
                if (dueTime != Timeout.InfiniteTimeSpan)
                {
                    Due = time._elapsed + dueTime;
                    time._timers.Add(this);
                }
            }

            return true;
        }

        public void Reschedule()
        {
            // Zero and the infinite period, which is -1 ms, both mean a single run.
            if (_period > TimeSpan.Zero)
                Due += _period;
            else
                time._timers.Remove(this);
        }

        public void Fire() => callback(state);

        public void Dispose()
        {
            lock (time._lock)
                time._timers.Remove(this);
        }

        public ValueTask DisposeAsync()
        {
            Dispose();
            return default;
        }
    }
}
