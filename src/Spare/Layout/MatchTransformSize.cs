namespace Tirro.Shell;

/// <summary>Copies the scale of another object.</summary>
public sealed class MatchTransformSize : Behaviour
{
    public required RectNode Parent { get; init; }

    protected override void UpdateStep() => Rect.Scale = Parent.Scale;
}
