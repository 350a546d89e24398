namespace Engine;

/// <summary>The root of an interface: as large as the surface, in units of its own. Canvases of a higher order are
/// drawn above the others, and hit first.</summary>
public sealed class Canvas : Component
{
    private const float MaxGrowth = 1.25f;

    private Vector2? _reference;
    private float _match;
    private Vector2 _minSize;
    private Vector2? _ampleSize;
    private int _order;

    /// <summary>Above all of a lower order, whatever the scenes' order is.</summary>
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

    /// <summary>The size that the interface was drawn for; without one a unit is a logical pixel.</summary>
    public Vector2? Reference { get => _reference; set => Set(ref _reference, value); }

    /// <summary>What has to match the reference: 0 the width, 1 the height, or a blend of both.</summary>
    public float Match { get => _match; set => Set(ref _match, value); }

    /// <summary>Units that there must be room for, whatever has to match: a window can have any shape.</summary>
    public Vector2 MinSize { get => _minSize; set => Set(ref _minSize, value); }

    /// <summary>Without a reference, and on a display that enlarges nothing itself: a surface with room for more units
    /// than these shows them a little larger.</summary>
    public Vector2? AmpleSize { get => _ampleSize; set => Set(ref _ampleSize, value); }

    /// <summary>In logical pixels. No text is seen smaller, unless it has to shrink to fit its place.</summary>
    public float MinTextSize { get; set => Set(ref field, value); }

    /// <summary>Surface pixels for each unit.</summary>
    public float Scale { get; private set; } = 1;

    protected internal override void WakeStep() => Fit();

    /// <summary>Takes on the present size of the surface.</summary>
    internal void Fit()
    {
        // One inside another canvas is a part of that.
        if (Stage.Current is not { } stage || ObjectOrNull is not { } own || own.Parent?.GetAbove<Canvas>() is not null)
            return;
        var size = Vector2.Max(Vector2.One, stage.Surface.Size);
        if (Enabled)
        {
            var wanted = _reference is { } reference ? ScaleFor(size, reference) : NaturalScale(stage.Surface);
            var largest = size / Vector2.Max(_minSize, new(float.Epsilon));
            Scale = Math.Min(wanted, Math.Min(largest.X, largest.Y));
            if (MinTextSize > 0)
                ReadableText.FitBelow(own);
        }

        Rect.Anchor = Vector2.Zero;
        Rect.Scale = new(Scale);
        Rect.SizeDelta = size / Scale;
        Rect.Position = size * Rect.Pivot;
    }

    protected internal override void EnableStep() => Fit();

    private float ScaleFor(Vector2 size, Vector2 reference) =>
        MathF.Pow(2, float.Lerp(MathF.Log2(size.X / reference.X), MathF.Log2(size.Y / reference.Y), _match));

    private float NaturalScale(Surface surface)
    {
        if (_ampleSize is not { } ample || surface.Density > 1)
            return surface.Density;
        var room = surface.Size / surface.Density / ample;
        return surface.Density * Math.Clamp(Math.Min(room.X, room.Y), 1, MaxGrowth);
    }

    private void Set<T>(ref T field, T value)
    {
        field = value;
        Fit();
    }
}
