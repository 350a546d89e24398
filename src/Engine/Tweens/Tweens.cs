namespace Engine;

/// All tweens that play.
public sealed class Tweens
{
    internal void Run(Clock clock) { }
}
