namespace Engine;

/// <summary>Clips everything below its object to the rectangle, both for drawing and for hits.</summary>
public sealed class Mask : Component
{
    private float _radius;
    private Vector2 _softness;

    /// <summary>The radius of the corners.</summary>
    public float Radius { get => _radius; set => Set(ref _radius, value); }

    /// <summary>How far beyond the rectangle objects are still drawn. Leaves space for the outline of the focused
    /// control.</summary>
    public float Outset { get; init; }

    /// <summary>The distance over which the picture fades out at the edges, horizontally and vertically.</summary>
    public Vector2 Softness { get => _softness; set => Set(ref _softness, value); }

    protected internal override void EnableStep() => Stage.Running.Renderer.InvalidateOrder(Object);

    protected internal override void DisableStep() => Stage.Running.Renderer.InvalidateOrder(Object);

    private void Set<T>(ref T field, T value)
    {
        field = value;
        Stage.Current?.Renderer.RequestRedraw();
    }
}
