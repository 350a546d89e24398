namespace Modules.Audio.Chords;

/// <summary>Decides whether a chord counts that was already ringing when it became due, as after two equal chords in a
/// row. If another strum follows soon, that strum decides; if not, the ringing chord counts.</summary>
internal struct HeldOverChord
{
    /// <summary>How early a strum may come and still belong to the chord, in seconds.</summary>
    private const double MaxEarlySeconds = 0.35;

    /// <summary>The seconds without a strum after which the chord counts as left ringing.</summary>
    private const double MaxLateSeconds = 0.6;

    /// <summary>The seconds after a strum until earlier sounds have faded, so that the chord can be judged.</summary>
    private const double FadeSeconds = 0.25;

    private double _dueTime;
    private double? _strumTime;

    /// <summary>Whether the chord was already ringing, and no strum has decided yet.</summary>
    public bool IsUndecided { get; private set; }

    /// <summary>Begins to wait for a chord.</summary>
    /// <param name="isRinging">Whether the chord already rings.</param>
    /// <param name="now">The time in seconds.</param>
    public void Begin(bool isRinging, double now)
    {
        IsUndecided = isRinging;
        _dueTime = now;
        _strumTime = null;
    }

    /// <summary>Decides whether the chord counts as played. Called once a frame.</summary>
    /// <param name="isHeard">Whether the chord is heard now. A strum is heard only after a moment, so it can be one
    /// from before the chord was due.</param>
    /// <param name="now">The time in seconds.</param>
    /// <param name="latestStroke">The time of the latest strum, in seconds.</param>
    public bool TryAccept(bool isHeard, double now, double latestStroke)
    {
        if (latestStroke > _dueTime - MaxEarlySeconds)
            _strumTime ??= latestStroke;
        if (now < ((_strumTime + FadeSeconds) ?? (_dueTime + MaxLateSeconds)))
        {
            IsUndecided |= isHeard;
            return false;
        }

        var isLeftRinging = IsUndecided && _strumTime is null;
        IsUndecided = false;
        return isHeard || isLeftRinging;
    }
}
