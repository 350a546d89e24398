namespace Backend;

/// <summary>Limits how much of something, such as bytes, may be used in a day under each key, such as an account. The
/// used amount decreases steadily, by a whole quota a day.</summary>
internal sealed class DailyQuota(long maxPerDay, TimeProvider time)
{
    private const int MaxEntries = 10_000;

    private readonly Dictionary<string, (double Used, DateTimeOffset Time)> _entries = [];

    public double UsedBy(string key) => _entries.TryGetValue(key, out var entry)
        ? Math.Max(0, entry.Used - maxPerDay * (time.GetUtcNow() - entry.Time).Duration().TotalDays)
        : 0;

    public bool HasLeft(string key, long amount) => UsedBy(key) + amount <= maxPerDay;

    /// <summary>Uses a part of the quota. Returns false if not enough is left.</summary>
    public bool TryUse(string key, long amount)
    {
        if (!HasLeft(key, amount))
            return false;
        if (_entries.Count == MaxEntries && !_entries.ContainsKey(key))
        {
            // Remove the keys that have used least.
            foreach (var (otherKey, _) in _entries.OrderBy(entry => UsedBy(entry.Key)).Take(MaxEntries / 2).ToList())
                _entries.Remove(otherKey);
        }

        _entries[key] = (UsedBy(key) + amount, time.GetUtcNow());
        return true;
    }

    /// <summary>Makes an amount available again, because the change that has used it has failed.</summary>
    public void Refund(string key, long amount)
    {
        if (_entries.ContainsKey(key))
            _entries[key] = (Math.Max(0, UsedBy(key) - amount), time.GetUtcNow());
    }
}
