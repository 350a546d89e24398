namespace Engine;

/// <summary>The root of an interface: it covers the surface, and has units of its own.</summary>
public sealed class Canvas : Component
{
    /// <summary>The largest factor by which everything is enlarged on a large surface.</summary>
    private const float MaxGrowth = 1.25f;

    private Vector2? _referenceSize;
    private float _match;
    private Vector2 _minSize;
    private Vector2? _enlargeFromSize;
    private int _order;

    /// <summary>Canvases of a higher order lie above those of a lower one, in whichever scene they are.</summary>
    public int Order
    {
        get => _order;
        set
        {
            _order = value;
            if (ObjectOrNull is { ActiveInTree: true } root)
                Stage.Current?.Renderer.InvalidateOrder(root);
        }
    }

    /// <summary>The size that the interface was designed for. If null, a unit is a logical pixel.</summary>
    public Vector2? ReferenceSize { get => _referenceSize; set => Set(ref _referenceSize, value); }

    /// <summary>Which side has to match the reference: 0 the width, 1 the height, or a blend of both.</summary>
    public float Match { get => _match; set => Set(ref _match, value); }

    /// <summary>The smallest size in units. In a smaller window everything shrinks.</summary>
    public Vector2 MinSize { get => _minSize; set => Set(ref _minSize, value); }

    /// <summary>The size in units from which on everything is enlarged a little. Only used without <see
    /// cref="ReferenceSize"/>, on displays that don't enlarge by themselves.</summary>
    public Vector2? EnlargeFromSize { get => _enlargeFromSize; set => Set(ref _enlargeFromSize, value); }

    /// <summary>The smallest text size in logical pixels, except for texts that shrink to fit.</summary>
    public float MinTextSize { get; set => Set(ref field, value); }

    /// <summary>Surface pixels per unit.</summary>
    public float Scale { get; private set; } = 1;

    protected internal override void WakeStep() => FitToSurface();

    /// <summary>Adapts to the surface's size.</summary>
    internal void FitToSurface()
    {
        // A canvas inside another one has no size of its own.
        if (Stage.Current is not { } stage || ObjectOrNull is not { } owner
            || owner.Parent?.GetAbove<Canvas>() is not null)
        {
            return;
        }
        var size = Vector2.Max(Vector2.One, stage.Surface.Size);
        if (Enabled)
        {
            var scale = _referenceSize is { } reference ? FindScale(size, reference) : FindNaturalScale(stage.Surface);
            var maxScale = size / Vector2.Max(_minSize, new(float.Epsilon));
            Scale = Math.Min(scale, Math.Min(maxScale.X, maxScale.Y));
            if (MinTextSize > 0)
                ReadableText.FitBelow(owner);
        }

        Rect.Anchor = Vector2.Zero;
        Rect.Scale = new(Scale);
        Rect.SizeDelta = size / Scale;
        Rect.Position = size * Rect.Pivot;
    }

    protected internal override void EnableStep() => FitToSurface();

    private float FindScale(Vector2 size, Vector2 reference) =>
        // On a logarithmic scale, half and twice the size are equally far from the reference.
        MathF.Pow(2, float.Lerp(MathF.Log2(size.X / reference.X), MathF.Log2(size.Y / reference.Y), _match));

    private float FindNaturalScale(Surface surface)
    {
        if (_enlargeFromSize is not { } ample || surface.Density > 1)
            return surface.Density;
        var growth = surface.Size / surface.Density / ample;
        return surface.Density * Math.Clamp(Math.Min(growth.X, growth.Y), 1, MaxGrowth);
    }

    private void Set<T>(ref T field, T value)
    {
        field = value;
        FitToSurface();
    }
}
