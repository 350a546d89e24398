namespace Orvo.Core;

/// The pauses between one try and the next, in seconds: each is twice as long as the one before, up to the longest.
public sealed class Pauses(double first, double longest = double.PositiveInfinity)
{
    private double _next = first;

    public TimeSpan Next()
    {
        var pause = TimeSpan.FromSeconds(_next);
        _next = Math.Min(longest, 2 * _next);
        return pause;
    }
}
