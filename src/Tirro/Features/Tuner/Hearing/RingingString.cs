namespace Tirro.Tune;

/// <summary>The string that was tuned last. It rings on for seconds after the page has gone on, which says nothing
/// about the next one.</summary>
internal sealed class RingingString
{
    private const float OtherTone = 0.5f;
    private const float Struck = 2;

    private float? _pitch;
    private float _level;

    public bool IsHeard => _pitch is not null;

    public void Begin(float pitch, float level) => (_pitch, _level) = (pitch, level);

    public void End() => _pitch = null;

    /// <summary>A pluck is another tone, or louder than what is left of this one.</summary>
    public void Follow(float pitch, float level)
    {
        if (_pitch is { } known && Math.Abs(pitch - known) < OtherTone && level < Struck * _level)
            _level = Math.Min(_level, level);
        else
            End();
    }
}
