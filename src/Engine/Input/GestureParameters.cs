namespace Engine;

/// <summary>The stage of a drag that an event reports.</summary>
public enum GestureState
{
    Begin,
    Update,
    End,
}

/// <summary>State of a drag, in surface pixels.</summary>
public readonly record struct GestureParameters(GestureState State)
{
    /// <summary>The left or right edge of the surface if the drag began there, or null.</summary>
    public Edge? From { get; init; }

    /// <summary>Movement since the previous event.</summary>
    public Vector2 Delta { get; init; }

    /// <summary>Movement since the drag began.</summary>
    public Vector2 Distance { get; init; }

    /// <summary>Pixels a second, over the last moments.</summary>
    public Vector2 Velocity { get; init; }
}
