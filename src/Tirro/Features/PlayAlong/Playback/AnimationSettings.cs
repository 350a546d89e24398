namespace Tirro.PlayAlong;

/// <summary>How the rows of a song move and fade while it plays. Each row is a bar. Durations are in
/// measures.</summary>
internal readonly record struct AnimationSettings()
{
    public static AnimationSettings Defaults { get; } = new();

    public float TransitionDuration { get; init; } = 0.25f;

    /// <summary>How long a row keeps moving after its bar has begun.</summary>
    public float TransitionOffset { get; init; } = 0.125f;

    /// <summary>The opacity with which a row appears.</summary>
    public float SpawnRowAlpha { get; init; }

    public float NextRowAlpha { get; init; } = 0.5f;

    public float CurrentRowAlpha { get; init; } = 1;

    /// <summary>The opacity with which a row disappears.</summary>
    public float DespawnRowAlpha { get; init; }

    public Ease Curve { get; init; } = Ease.Linear;
}
