namespace Tirro.PlayAlong;

/// How rows give way to one another. Lengths are measures.
internal readonly record struct AnimationSettings()
{
    public float TransitionDuration { get; init; } = 0.25f;

    /// How long a row still moves after it has begun.
    public float TransitionOffset { get; init; } = 0.125f;

    public float SpawnRowAlpha { get; init; }

    public float NextRowAlpha { get; init; } = 0.5f;

    public float CurrentRowAlpha { get; init; } = 1;

    public float DespawnRowAlpha { get; init; }

    public Ease Curve { get; init; } = Ease.Linear;
}
