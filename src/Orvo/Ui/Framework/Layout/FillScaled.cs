namespace Orvo.UI;

/// <summary>Fills its parent by changing the scale instead of the size.</summary>
public sealed class FillScaled : BasicBehaviour, IPermanentScale
{
    /// <summary>The mode, the size, position and scale of the object, and the size of its parent, after the last
    /// update. If one of them changes, the object is scaled again.</summary>
    private (Mode, Vector2, Vector2, Vector2, Vector2)? _appliedLayout;

    /// <summary>How the scale is chosen: the object becomes as wide or as high as its parent, fits into it, or covers
    /// it.</summary>
    public enum Mode
    {
        WidthControlsHeight,
        HeightControlsWidth,
        FitInParent,
        EnvelopeParent,
    }

    public Mode ScalingMode { get; set; } = Mode.FitInParent;

    public float MaxScale { get; init; } = float.PositiveInfinity;

    /// <summary>The current scale, from which texts inside determine whether they become too small to read.</summary>
    public float PermanentScale { get; set; } = 1;

    public void ForceUpdateLayout()
    {
        if (RectTransform is not { } rect || Object.Parent?.Get<RectNode>() is not { } parent)
            return;
        rect.Anchor = new(0.5f);
        rect.Pivot = new(0.5f);
        rect.Position = Vector2.Zero;
        rect.Scale = new(Math.Min(MaxScale, CalculateScale(ScalingMode, rect.Size, parent.Size)));
        _appliedLayout = (ScalingMode, rect.Size, rect.Position, rect.Scale, parent.Size);
        this.ChangeScale(rect.Scale.X);
    }

    protected override void StartStep() => ForceUpdateLayout();

    protected override void LateStep()
    {
        if (RectTransform is { } rect && Object.Parent?.Get<RectNode>() is { } parent
            && _appliedLayout != (ScalingMode, rect.Size, rect.Position, rect.Scale, parent.Size))
        {
            ForceUpdateLayout();
        }
    }

    /// <summary>Returns the scale, or 1 if one of the sizes is 0.</summary>
    private static float CalculateScale(Mode mode, Vector2 own, Vector2 parent)
    {
        var widthRatio = parent.X / own.X;
        var heightRatio = parent.Y / own.Y;
        return mode switch
        {
            Mode.WidthControlsHeight when own.X > 0 => widthRatio,
            Mode.HeightControlsWidth when own.Y > 0 => heightRatio,
            Mode.FitInParent when own is { X: > 0, Y: > 0 } => Math.Min(widthRatio, heightRatio),
            Mode.EnvelopeParent when own is { X: > 0, Y: > 0 } => Math.Max(widthRatio, heightRatio),
            _ => 1,
        };
    }
}
