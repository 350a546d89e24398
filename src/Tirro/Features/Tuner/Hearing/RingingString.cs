namespace Tirro.Tuner;

/// <summary>Tells whether a string still rings from one pluck, or has been plucked again.</summary>
internal sealed class RingingString
{
    /// <summary>The ratio to the level before, from which on a sound is a new pluck.</summary>
    private const float PluckRatio = 2;

    private float? _pitch;
    private float _level;

    /// <summary>The change of pitch, in semitones, up to which it is still the same tone.</summary>
    public required float PitchToleranceSemitones { get; init; }

    public bool IsHeard => _pitch is not null;

    /// <summary>Starts to follow a string that rings now.</summary>
    public void Begin(float pitch, float level)
    {
        _pitch = pitch;
        _level = level;
    }

    public void End() => _pitch = null;

    /// <summary>Updates the string with the latest reading. Another tone or a new pluck ends it.</summary>
    public void Update(float pitch, float level)
    {
        if (_pitch is { } ringingPitch && Math.Abs(pitch - ringingPitch) < PitchToleranceSemitones
            && level < PluckRatio * _level)
        {
            _level = Math.Min(_level, level);
        }
        else
        {
            End();
        }
    }
}
