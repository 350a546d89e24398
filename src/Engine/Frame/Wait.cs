namespace Engine;

/// <summary>What a routine waits for. The default is the next frame.</summary>
public readonly struct Wait
{
    internal enum Kind
    {
        NextFrame,
        EndOfFrame,
        Seconds,
        RealSeconds,
        Until,
        Promise,
        Routine,
    }

    private Wait(Kind what, float seconds = 0, object? source = null)
    {
        What = what;
        Time = seconds;
        Source = source;
    }

    public static Wait NextFrame => default;

    /// <summary>Layout and picture of the frame are finished then. Twice in a row is two frames.</summary>
    public static Wait EndOfFrame => new(Kind.EndOfFrame);

    internal Kind What { get; }
    internal float Time { get; }
    internal object? Source { get; }

    public static Wait Seconds(float seconds) => new(Kind.Seconds, seconds);

    /// <summary>Not scaled, and going on while the application is paused.</summary>
    public static Wait RealSeconds(float seconds) => new(Kind.RealSeconds, seconds);

    public static Wait Until(Func<bool> condition) => new(Kind.Until, source: condition);

    /// <summary>Until the promise has settled either way.</summary>
    public static Wait For(PromiseBase promise) => new(Kind.Promise, source: promise);

    /// <summary>Until the other routine has ended; goes on in the same moment.</summary>
    public static Wait For(Routine routine) => new(Kind.Routine, source: routine);
}
