namespace Tirro.UI;

/// <summary>Keeps what stands by itself, as a long button does, as narrow as forms are, in the middle of its
/// place.</summary>
internal sealed class MaxFormWidth : Component, ISizeChanged
{
    public float MaxWidth { get; init; } = ReadingWidth.Form;

    public float Margin { get; init; } = PageFrame.Margin;

    /// <summary>Its place is drawn larger than that of other things, and it is seen as wide as they are.</summary>
    public bool IsInScaled { get; init; }

    public void SizeChanged()
    {
        if (Object.Parent?.Get<RectNode>() is not { } place)
            return;
        var scale = IsInScaled ? place.Scale.X : 1;
        Rect.SizeDelta = Rect.SizeDelta with
        {
            X = -Math.Max(2 * Margin / scale, place.Width - MaxWidth / scale),
        };
    }

    protected override void EnableStep() => SizeChanged();
}
