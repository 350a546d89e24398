namespace Engine;

/// <summary>Shows what lies below its object, and takes hits on it, only inside the object's rectangle.</summary>
public sealed class Mask : Component
{
    private float _radius;
    private Vector2 _softness;

    /// <summary>Rounds the corners.</summary>
    public float Radius { get => _radius; set => Set(ref _radius, value); }

    /// <summary>So far beyond the rectangle everything is still seen: the line around a control in focus needs
    /// room.</summary>
    public float Outset { get; init; }

    /// <summary>How far from the edges the picture fades out, across and down.</summary>
    public Vector2 Softness { get => _softness; set => Set(ref _softness, value); }

    protected internal override void EnableStep() => Stage.Running.Renderer.InvalidateOrder(Object);

    protected internal override void DisableStep() => Stage.Running.Renderer.InvalidateOrder(Object);

    private void Set<T>(ref T field, T value)
    {
        field = value;
        Stage.Current?.Renderer.Mark();
    }
}
