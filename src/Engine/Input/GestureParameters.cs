namespace Engine;

public enum GestureState
{
    Begin,
    Update,
    End,
}

/// <summary>What a pointer that is pressed has done so far, in surface pixels.</summary>
public readonly record struct GestureParameters(GestureState State)
{
    /// <summary>The left or right edge of the surface, if it began there.</summary>
    public Edge? From { get; init; }

    /// <summary>Since the last report.</summary>
    public Vector2 Delta { get; init; }

    /// <summary>Since the begin.</summary>
    public Vector2 Distance { get; init; }

    /// <summary>A second, over the last moments.</summary>
    public Vector2 Velocity { get; init; }
}
