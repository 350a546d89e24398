namespace Modules.Audio.Chords;

/// <summary>A chord that already rang when it was wanted, perhaps from the bar before. The first strum that is meant
/// for it decides, or that there is none.</summary>
internal struct HeldOverChord
{
    /// <summary>Seconds by which a strum may come before the chord is wanted, and still be meant for it.</summary>
    private const double MaxEarlySeconds = 0.15;

    /// <summary>Seconds after which no strum is expected any more: the learner lets the chord ring.</summary>
    private const double MaxLateSeconds = 0.6;

    /// <summary>Seconds after a stroke until nothing is heard any more of what rang before.</summary>
    private const double FreshSeconds = 0.25;

    private double _wantedAt;
    private double? _struckAt;

    public bool IsUndecided { get; private set; }

    /// <param name="rings">Whether the chord is heard at the moment at which it is wanted.</param>
    /// <param name="now">In seconds.</param>
    public void Begin(bool rings, double now)
    {
        IsUndecided = rings;
        _wantedAt = now;
        _struckAt = null;
    }

    /// <returns>Whether the chord counts.</returns>
    /// <param name="isHeard">Whether it is heard now.</param>
    /// <param name="now">In seconds.</param>
    /// <param name="latestStroke">When the strings were struck last.</param>
    public bool Accepts(bool isHeard, double now, double latestStroke)
    {
        if (!IsUndecided)
            return isHeard;
        if (latestStroke > _wantedAt - MaxEarlySeconds)
            _struckAt ??= latestStroke;
        IsUndecided = now < (_struckAt + FreshSeconds ?? _wantedAt + MaxLateSeconds);
        return !IsUndecided && (isHeard || _struckAt is null);
    }
}
