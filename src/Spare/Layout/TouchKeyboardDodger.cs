namespace Orvo.UI;

/// <summary>Moves its object up while the on-screen keyboard would cover it.</summary>
public sealed class TouchKeyboardDodger : BasicBehaviour
{
    private int _enabledCounter;
    private Vector2? _originalAnchoredPosition;
    private float _dodge;

    /// <summary>The duration in seconds, or 0 for no animation.</summary>
    public float AnimateDuration { get; init; }

    /// <summary>The upward offset in pixels.</summary>
    public float Dodge
    {
        get => _dodge;
        set
        {
            if (Math.Abs(value - _dodge) <= 0.1f)
                return;
            _dodge = value;
            MoveTo((_originalAnchoredPosition ?? Vector2.Zero) + ToParentUnits(new(0, value)));
        }
    }

    public static int GetKeyboardSpaceAtBottomInPixels() => Stage.Running.Surface.KeyboardHeight;

    /// <summary>Enables this component until <see cref="DisableKeyboardDodger"/> was called as often as this
    /// method.</summary>
    public void EnableKeyboardDodger()
    {
        if (_enabledCounter++ == 0)
            Enabled = true;
    }

    public void DisableKeyboardDodger()
    {
        if (_enabledCounter-- == 1)
            Enabled = false;
    }

    protected override void StartStep() => LayoutManager.Ready.Then(() =>
    {
        if (Exists)
            _originalAnchoredPosition = Rect.Position;
    });

    protected override void UpdateStep()
    {
        if (_originalAnchoredPosition is not null)
            Dodge = GetKeyboardSpaceAtBottomInPixels();
    }

    protected override void DisableStep() => Dodge = 0;

    private void MoveTo(Vector2 position)
    {
        Stage.Running.Tweens.Kill(Rect);
        if (AnimateDuration > 0)
            Rect.TweenPosition(position, AnimateDuration);
        else
            Rect.Position = position;
    }

    /// <summary>Converts pixels to the units of the parent.</summary>
    private Vector2 ToParentUnits(Vector2 pixels) =>
        Object.Parent is { } parent && Matrix3x2.Invert(parent.Rect.ToWorld, out var toLocal)
            ? Vector2.TransformNormal(pixels, toLocal)
            : pixels;
}
