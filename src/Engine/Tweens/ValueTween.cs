/*
 * Eases the position within a loop, interpolates between two ends and passes the result to a write
 * delegate. Begin reads the start as late as possible, unless From has already fixed both ends.
 */
namespace Engine;

/// <summary>Changes a value from what it is when the tween begins to another one.</summary>
public sealed class ValueTween<T> : Tween
{
    private readonly Func<T> _read;
    private readonly Action<T> _write;
    private readonly Func<T, T, float, T> _lerp;
    private readonly T _givenValue;
    private T _start;
    private T _end;
    private bool _startsAtGivenValue;
    private T? _lastValue;
    private bool _hasWritten;

    internal ValueTween(
        object? target, string? propertyName, Func<T> read, Action<T> write, T to, float seconds,
        Func<T, T, float, T> lerp)
        : base(target, seconds)
    {
        _read = read;
        _write = write;
        _lerp = lerp;
        _givenValue = to;
        _start = _end = to;
        PropertyName = propertyName;
    }

    /// <summary>
    /// While this is null, KillOlder neither runs for this tween nor matches it.
    /// </summary>
    internal override string? PropertyName { get; }

    /// <summary>Swaps start and end: sets the given value now, and changes it back to the current one.</summary>
    public ValueTween<T> From()
    {
        _startsAtGivenValue = true;
        _start = _givenValue;
        // Must precede the write, or both ends would be the given value.
        _end = _read();
        _write(_givenValue);
        return this;
    }

    private protected override void Begin()
    {
        if (_startsAtGivenValue)
            return;
        _start = _read();
        _end = _givenValue;
    }

    private protected override void Apply(float position, int loop, bool forced, bool withCallbacks)
    {
        // A loop without length jumps to its end instead of dividing by zero.
        var progress = LoopSeconds <= 0 ? 1 : Easing(position / LoopSeconds);
        // With Continue, loop 2 at progress 0.25 gives 2.25, so the lerp has to extrapolate.
        var value = _lerp(_start, _end, LoopKind == LoopKind.Continue ? loop + progress : progress);
        // Compares with this tween's last write, not the property's current value.
        if (_hasWritten && !forced && EqualityComparer<T>.Default.Equals(value, _lastValue))
            return;
        _hasWritten = true;
        _lastValue = value;
        _write(value);
    }
}
