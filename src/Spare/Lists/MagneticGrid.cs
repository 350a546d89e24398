namespace Orvo.UI.Visual;

/// <summary>Makes a vertical scroll view stop at certain positions, which attract the content like magnets and slow it
/// down. A fast fling isn't stopped.</summary>
public sealed class MagneticGrid : Behaviour
{
    /// <summary>The part of the effect that always remains, whatever the speed.</summary>
    private const float MinEffect = 0.05f;

    /// <summary>How strongly the content is slowed down near a position.</summary>
    private const float FrictionRate = 5;

    public required ScrollView ScrollRect { get; init; }

    /// <summary>The positions, from 0 at the lower end to 1.</summary>
    public IReadOnlyList<float> SnapPositions { get; set; } = [];

    /// <summary>The distance between the magnets and the content's path in units. The smaller it is, the more sudden is
    /// the pull.</summary>
    public float MagnetDistanceZ { get; init; } = 25;

    public float MagneticForce { get; init; } = 0.003f;

    /// <summary>The distance to a position, in units, from which on the content is slowed down.</summary>
    public float IncreaseFrictionWhenDistanceToSnapIsBelow { get; init; } = 20;

    /// <summary>The speed at which the magnets have nearly no effect, in units per second.</summary>
    public float DisableSnapWhenVelocityExceeds { get; init; } = 160;

    /// <summary>The smallest pull or speed that moves the content.</summary>
    public float MagneticAccelerationThreshold { get; init; } = 80;

    protected override void UpdateStep()
    {
        var scrollHeight = ScrollRect.Content.Height - ScrollRect.Viewport.Height;
        if (scrollHeight <= 0 || SnapPositions.Count == 0)
            return;
        var (force, nearestDistance) = CalculateForce(scrollHeight);
        var seconds = Stage.Running.Clock.Delta;
        var velocity = ScrollRect.Velocity;
        var newVelocity = velocity;
        if (Math.Max(Math.Abs(force), Math.Abs(velocity.Y)) > MagneticAccelerationThreshold)
            newVelocity.Y -= force * seconds;
        var relativeDistance = Math.Min(1, nearestDistance * scrollHeight / IncreaseFrictionWhenDistanceToSnapIsBelow);
        newVelocity *= MathF.Pow(relativeDistance, FrictionRate * seconds);
        var effect = 1 - Math.Min(Math.Abs(newVelocity.Y) / DisableSnapWhenVelocityExceeds, 1 - MinEffect);
        ScrollRect.Velocity = Vector2.Lerp(velocity, newVelocity, effect);
    }

    /// <summary>Returns the sum of all forces, and the distance to the nearest position.</summary>
    private (float Force, float Nearest) CalculateForce(float scrollHeight)
    {
        var magnetDistance = MagnetDistanceZ / scrollHeight;
        var position = ScrollRect.NormalisedPosition.Y;
        var force = 0f;
        var nearestDistance = float.PositiveInfinity;
        foreach (var snap in SnapPositions)
        {
            var distance = snap - position;
            var squaredDistance = magnetDistance * magnetDistance + distance * distance;
            // The force falls with the squared distance. Only its part along the path counts.
            if (squaredDistance > 1e-10f)
                force += MagneticForce * scrollHeight * distance / (squaredDistance * MathF.Sqrt(squaredDistance));
            nearestDistance = Math.Min(nearestDistance, Math.Abs(distance));
        }

        return (force, nearestDistance);
    }
}
