namespace Backend;

/// <summary>Limits how much each account or network address may use in a day. What was used is forgotten
/// gradually.</summary>
internal sealed class DailyQuota(long most, TimeProvider time)
{
    private const int MostKnown = 10_000;

    private readonly Dictionary<string, (double Taken, DateTimeOffset Time)> _all = [];

    public double TakenBy(string who) => _all.TryGetValue(who, out var share)
        ? Math.Max(0, share.Taken - most * (time.GetUtcNow() - share.Time).Duration().TotalDays)
        : 0;

    public bool HasLeft(string who, long bytes) => TakenBy(who) + bytes <= most;

    /// <summary>Uses a part of the quota. Returns false if not enough is left.</summary>
    public bool Take(string who, long bytes)
    {
        if (!HasLeft(who, bytes))
            return false;
        if (_all.Count == MostKnown && !_all.ContainsKey(who))
            // Forget those who have used least.
            foreach (var (other, _) in _all.OrderBy(share => TakenBy(share.Key)).Take(MostKnown / 2).ToList())
                _all.Remove(other);
        _all[who] = (TakenBy(who) + bytes, time.GetUtcNow());
        return true;
    }
}
