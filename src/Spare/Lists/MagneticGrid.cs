namespace Orvo.UI.Visual;

/// <summary>Makes a view that scrolls down settle on certain places: each pulls on the content like a magnet, and near
/// them it is slowed down. A fast fling passes through.</summary>
public sealed class MagneticGrid : Behaviour
{
    /// <summary>However fast the content is, this part of the effect stays.</summary>
    private const float MinEffect = 0.05f;

    public required ScrollView ScrollRect { get; init; }

    /// <summary>From 0, at the lower end, to 1.</summary>
    public IReadOnlyList<float> SnapPositions { get; set; } = [];

    /// <summary>How far the magnets lie beside the way of the content, in units. Nearer ones pull more
    /// abruptly.</summary>
    public float MagnetDistanceZ { get; init; } = 25;

    public float MagneticForce { get; init; } = 0.003f;

    /// <summary>In units.</summary>
    public float IncreaseFrictionWhenDistanceToSnapIsBelow { get; init; } = 20;

    /// <summary>In units a second.</summary>
    public float DisableSnapWhenVelocityExceeds { get; init; } = 160;

    /// <summary>Below this neither the pull nor the content's own speed sets it in motion.</summary>
    public float MagneticAccelerationThreshold { get; init; } = 80;

    protected override void UpdateStep()
    {
        var length = ScrollRect.Content.Height - ScrollRect.Viewport.Height;
        if (length <= 0 || SnapPositions.Count == 0)
            return;
        var (force, nearest) = Pull(length);
        var seconds = Stage.Running.Clock.Delta;
        var velocity = ScrollRect.Velocity;
        var wanted = velocity;
        if (Math.Max(Math.Abs(force), Math.Abs(velocity.Y)) > MagneticAccelerationThreshold)
            wanted.Y -= force * seconds;
        var closeness = Math.Min(1, nearest * length / IncreaseFrictionWhenDistanceToSnapIsBelow);
        wanted *= MathF.Pow(closeness, 5 * seconds);
        var effect = 1 - Math.Min(Math.Abs(wanted.Y) / DisableSnapWhenVelocityExceeds, 1 - MinEffect);
        ScrollRect.Velocity = Vector2.Lerp(velocity, wanted, effect);
    }

    /// <summary>The sum of all pulls, and how far the nearest place is.</summary>
    private (float Force, float Nearest) Pull(float length)
    {
        var aside = MagnetDistanceZ / length;
        var place = ScrollRect.NormalisedPosition.Y;
        var (force, nearest) = (0f, float.PositiveInfinity);
        foreach (var snap in SnapPositions)
        {
            var way = snap - place;
            var square = aside * aside + way * way;
            if (square > 1e-10f)
                force += MagneticForce * length * way / (square * MathF.Sqrt(square));
            nearest = Math.Min(nearest, Math.Abs(way));
        }

        return (force, nearest);
    }
}
