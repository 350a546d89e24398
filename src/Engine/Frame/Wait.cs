namespace Engine;

/// <summary>What a routine waits for. The default is the next frame.</summary>
public readonly struct Wait
{
    internal enum Kind
    {
        NextFrame,
        EndOfFrame,
        Seconds,
        UnscaledSeconds,
        Until,
        Promise,
        Routine,
    }

    private Wait(Kind type, float seconds = 0, object? source = null)
    {
        Type = type;
        DelaySeconds = seconds;
        AwaitedObject = source;
    }

    public static Wait NextFrame => default;

    /// <summary>Waits until the frame is laid out and drawn. Twice in a row waits for two frames.</summary>
    public static Wait EndOfFrame => new(Kind.EndOfFrame);

    internal Kind Type { get; }
    internal float DelaySeconds { get; }
    internal object? AwaitedObject { get; }

    public static Wait Seconds(float seconds) => new(Kind.Seconds, seconds);

    /// <summary>Waits for seconds that aren't scaled. The time during a pause of the application counts as
    /// well.</summary>
    public static Wait UnscaledSeconds(float seconds) => new(Kind.UnscaledSeconds, seconds);

    public static Wait Until(Func<bool> condition) => new(Kind.Until, source: condition);

    /// <summary>Waits until the promise is resolved or rejected.</summary>
    public static Wait For(PromiseBase promise) => new(Kind.Promise, source: promise);

    /// <summary>Waits until the other routine has ended, and continues in the same frame.</summary>
    public static Wait For(Routine routine) => new(Kind.Routine, source: routine);
}
