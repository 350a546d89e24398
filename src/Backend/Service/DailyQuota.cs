namespace Backend;

/// <summary>How much each has taken of what there is for everybody in a day. It grows again little by little.</summary>
internal sealed class DailyQuota(long most, TimeProvider time)
{
    private const int MostKnown = 10_000;

    private readonly Dictionary<string, (double Taken, DateTimeOffset Time)> _all = [];

    public double TakenBy(string who) => _all.TryGetValue(who, out var share)
        ? Math.Max(0, share.Taken - most * (time.GetUtcNow() - share.Time).Duration().TotalDays)
        : 0;

    public bool HasLeft(string who, long bytes) => TakenBy(who) + bytes <= most;

    /// <summary>False if there isn't as much left.</summary>
    public bool Take(string who, long bytes)
    {
        if (!HasLeft(who, bytes))
            return false;
        if (_all.Count == MostKnown && !_all.ContainsKey(who))
            // Those who have taken most are known longest.
            foreach (var (other, _) in _all.OrderBy(share => TakenBy(share.Key)).Take(MostKnown / 2).ToList())
                _all.Remove(other);
        _all[who] = (TakenBy(who) + bytes, time.GetUtcNow());
        return true;
    }
}
