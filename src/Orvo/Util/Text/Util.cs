namespace Orvo.Core.Utility;

/// <summary>Helpers that belong to no other type.</summary>
public static partial class Util
{
    private static readonly TimeSpan MinTimestampStep = TimeSpan.FromMilliseconds(1);
    private static readonly Lock TimestampLock = new();
    private static DateTime _lastTimestamp = DateTime.MinValue;

    /// <summary>The current time, but always at least a millisecond later than any value returned before.</summary>
    public static DateTime UniqueTimestamp
    {
        get
        {
            lock (TimestampLock)
            {
                var now = DateTime.UtcNow;
                _lastTimestamp = now - _lastTimestamp < MinTimestampStep ? _lastTimestamp + MinTimestampStep : now;
                return _lastTimestamp;
            }
        }
    }

    /// <summary>Shuffles the list. The same seed gives the same order.</summary>
    public static void Shuffle<T>(this IList<T> list, int seed) => list.Shuffle(new System.Random(seed));
}
