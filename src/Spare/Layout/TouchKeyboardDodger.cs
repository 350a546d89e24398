namespace Orvo.UI;

/// <summary>Moves its object up while a keyboard on the screen would cover it.</summary>
public sealed class TouchKeyboardDodger : BasicBehaviour
{
    private int _enabledCounter;
    private Vector2? _originalAnchoredPosition;
    private float _dodge;

    /// <summary>In seconds; 0 jumps.</summary>
    public float AnimateDuration { get; init; }

    /// <summary>Upwards, in pixels.</summary>
    public float Dodge
    {
        get => _dodge;
        set
        {
            if (Math.Abs(value - _dodge) <= 0.1f)
                return;
            _dodge = value;
            MoveTo((_originalAnchoredPosition ?? Vector2.Zero) + InUnits(new(0, value)));
        }
    }

    public static int GetKeyboardSpaceAtBottomInPixels() => Stage.Running.Surface.KeyboardHeight;

    /// <summary>Several may want it; the last that no longer does switches it off.</summary>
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

    private void MoveTo(Vector2 place)
    {
        Stage.Running.Tweens.Kill(Rect);
        if (AnimateDuration > 0)
            Rect.TweenPosition(place, AnimateDuration);
        else
            Rect.Position = place;
    }

    /// <summary>Positions count in the units of the parent.</summary>
    private Vector2 InUnits(Vector2 pixels) =>
        Object.Parent is { } parent && Matrix3x2.Invert(parent.Rect.ToWorld, out var toLocal)
            ? Vector2.TransformNormal(pixels, toLocal)
            : pixels;
}
