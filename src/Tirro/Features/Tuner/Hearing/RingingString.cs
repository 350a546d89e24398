namespace Tirro.Tune;

/// <summary>A string that was plucked once and rings on, until it is plucked anew or another one is.</summary>
internal sealed class RingingString
{
    private const float PluckRatio = 2;

    private float? _pitch;
    private float _level;

    /// <summary>In semitones; what is farther away is another tone.</summary>
    public required float SameTone { get; init; }

    public bool IsHeard => _pitch is not null;

    public void Begin(float pitch, float level)
    {
        _pitch = pitch;
        _level = level;
    }

    public void End() => _pitch = null;

    /// <summary>A pluck is another tone, or louder than what is left of this one.</summary>
    public void Update(float pitch, float level)
    {
        if (_pitch is { } known && Math.Abs(pitch - known) < SameTone && level < PluckRatio * _level)
            _level = Math.Min(_level, level);
        else
            End();
    }
}
