namespace Backend;

/// <summary>Limits how much of something, such as bytes, each key may use in a day. The used amount decreases steadily,
/// by a whole quota a day.</summary>
internal sealed class DailyQuota(long most, TimeProvider time)
{
    private const int MaxEntries = 10_000;

    private readonly Dictionary<string, (double Taken, DateTimeOffset Time)> _entries = [];

    public double UsedBy(string who) => _entries.TryGetValue(who, out var share)
        ? Math.Max(0, share.Taken - most * (time.GetUtcNow() - share.Time).Duration().TotalDays)
        : 0;

    public bool HasLeft(string who, long bytes) => UsedBy(who) + bytes <= most;

    /// <summary>Uses a part of the quota. Returns false if not enough is left.</summary>
    public bool TryUse(string who, long bytes)
    {
        if (!HasLeft(who, bytes))
            return false;
        if (_entries.Count == MaxEntries && !_entries.ContainsKey(who))
        {
            // Forget those who have used least.
            foreach (var (other, _) in _entries.OrderBy(share => UsedBy(share.Key)).Take(MaxEntries / 2).ToList())
                _entries.Remove(other);
        }

        _entries[who] = (UsedBy(who) + bytes, time.GetUtcNow());
        return true;
    }
}
