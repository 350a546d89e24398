namespace Engine;

public enum GesturePhase
{
    Begin,
    Update,
    End,
}

/// What a pointer that is pressed has done so far, in surface pixels.
public readonly record struct Gesture(GesturePhase Phase)
{
    /// The left or right edge of the surface, if it began there.
    public Edge? From { get; init; }

    /// Since the last report.
    public Vector2 Delta { get; init; }

    /// Since the begin.
    public Vector2 Distance { get; init; }

    /// A second, over the last moments.
    public Vector2 Velocity { get; init; }
}
