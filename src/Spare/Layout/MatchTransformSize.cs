namespace Spare;

/// <summary>Copies the scale of another object.</summary>
public sealed class MatchTransformSize : Behaviour
{
    /// <summary>The object whose scale is copied. It needn't be the parent.</summary>
    public required RectNode Parent { get; init; }

    protected override void UpdateStep() => Rect.Scale = Parent.Scale;
}
