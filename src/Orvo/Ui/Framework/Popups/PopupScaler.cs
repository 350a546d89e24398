namespace Orvo.UI;

/// <summary>Scales a popup down if the window is too low for it, also when the window changes later.</summary>
internal sealed class PopupScaler(RectNode container) : Behaviour, IPermanentScale
{
    private const float Margin = 12;

    /// <summary>The scale that the popup has if the window is high enough.</summary>
    private Vector2 _originalScale;
    private Vector2 _originalPosition;
    private float _availableHeight;

    /// <summary>The current scale, from which texts inside determine whether they become too small to read.</summary>
    public float PermanentScale { get; set; } = 1;

    public void Initialize()
    {
        _originalScale = Rect.Scale;
        _originalPosition = Rect.Position;
        ScaleToParent();
    }

    protected override void LateStep()
    {
        var animator = Object.Get<SimpleAnimator>();
        if (container.Height == _availableHeight || animator is { IsAnimating: true })
            return;
        Rect.Scale = _originalScale;
        Rect.Position = _originalPosition;
        ScaleToParent();
        // Makes the closing animation start from the new scale.
        animator?.ResetAnimations();
        animator?.AppearImmediate();
    }

    /// <summary>Scales and moves the popup so that it fits into the window, together with parts that extend above its
    /// upper edge. Popups that fill the window stay as they are.</summary>
    private void ScaleToParent()
    {
        _availableHeight = container.Height;
        ChangeScale(1);
        if (Rect.AnchorMin.Y != Rect.AnchorMax.Y)
            return;
        Stage.Running.Layout.ForceUpdate(Object);
        var pixelsPerUnit = HeightOf(container) / _availableHeight;
        if (pixelsPerUnit <= 0 || !float.IsFinite(pixelsPerUnit))
            return;
        var bottom = float.MaxValue;
        var top = float.MinValue;
        foreach (var part in Object.Children.Where(static child => child.Active).Append(Object))
        {
            var corners = part.Rect.WorldCorners();
            bottom = Math.Min(bottom, corners[0].Y);
            top = Math.Max(top, corners[2].Y);
        }

        var scale = Math.Min(1, _availableHeight / ((top - bottom) / pixelsPerUnit + 2 * Margin));
        Rect.Scale *= scale;
        ChangeScale(scale);
        // Sheets stay at the lower edge.
        if (Rect.AnchorMin.Y == 0)
            return;
        var centreOffset = ((top + bottom) / 2 - Rect.WorldPosition.Y) / pixelsPerUnit;
        var overflow = (top - container.WorldCorners()[2].Y) / pixelsPerUnit + Margin;
        // A scaled popup is centred with everything above its edge. One that fits only moves down if its top is cut
        // off.
        Rect.Position -= new Vector2(0, scale < 1 ? centreOffset * scale : Math.Max(0, overflow));
    }

    /// <summary>Sets the scale for texts, and for components that compensate for it, so that a sheet stays as wide as
    /// the window.</summary>
    private void ChangeScale(float scale)
    {
        ReadableText.ChangeScale(this, scale);
        foreach (var listener in Object.GetAll<ISizeListener>().ToArray())
            listener.SizeChanged();
    }

    private static float HeightOf(RectNode rect)
    {
        var corners = rect.WorldCorners();
        return corners[2].Y - corners[0].Y;
    }
}
