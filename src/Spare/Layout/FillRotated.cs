namespace Orvo.UI;

/// <summary>Fills the parent with an object that is rotated by 90 degrees.</summary>
public sealed class FillRotated : BasicBehaviour
{
    private (RotationType, Vector2)? _applied;

    /// <summary>The direction in which the object's upper edge points.</summary>
    public enum RotationType
    {
        None,
        Left,
        Right,
    }

    public RotationType Rotation { get; set; }

    /// <summary>The angle in degrees.</summary>
    public float Angle => Rotation switch
    {
        RotationType.Left => 90,
        RotationType.Right => -90,
        _ => 0,
    };

    public void ForceUpdateLayout()
    {
        if (RectTransform is not { } rect || Object.Parent?.Get<RectNode>() is not { } parent)
            return;
        _applied = (Rotation, parent.Size);
        rect.Anchor = new(0.5f);
        rect.Pivot = new(0.5f);
        rect.Rotation = Angle;
        // Rotated by 90 degrees, the object needs the parent's height as its width.
        rect.SizeDelta = Rotation == RotationType.None ? parent.Size : new(parent.Height, parent.Width);
    }

    protected override void StartStep() => ForceUpdateLayout();

    protected override void LateStep()
    {
        if (_applied != (Rotation, Object.Parent?.Get<RectNode>()?.Size ?? default))
            ForceUpdateLayout();
    }
}
