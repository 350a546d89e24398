namespace Engine;

/// <summary>Whether a drag begins, continues or ends.</summary>
public enum GestureState
{
    Begin,
    Update,
    End,
}

/// <summary>Describes a drag to the listeners of a <see cref="GestureArea"/>, in surface pixels.</summary>
public readonly record struct GestureParameters(GestureState State)
{
    /// <summary>The left or right edge of the surface if the drag began there, or null.</summary>
    public Edge? From { get; init; }

    /// <summary>Movement since the previous event.</summary>
    public Vector2 Delta { get; init; }

    /// <summary>Movement since the drag began.</summary>
    public Vector2 Distance { get; init; }

    /// <summary>The current speed in pixels per second.</summary>
    public Vector2 Velocity { get; init; }
}
