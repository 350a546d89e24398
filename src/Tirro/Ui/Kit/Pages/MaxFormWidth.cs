namespace Tirro.UI;

/// <summary>Limits the width of an object such as a button to that of forms, and centres it.</summary>
internal sealed class MaxFormWidth : Component, ISizeListener
{
    public float MaxWidth { get; init; } = ReadingWidth.FormWidth;

    public float Margin { get; init; } = PageFrame.Margin;

    /// <summary>Whether the parent is scaled. The object then gets the width that it would have without
    /// scaling.</summary>
    public bool IsParentScaled { get; init; }

    public void SizeChanged()
    {
        if (Object.Parent?.Get<RectNode>() is not { } parent)
            return;
        var scale = IsParentScaled ? parent.Scale.X : 1;
        // A popup that is scaled down to the height of the window keeps its width.
        var ownScale = Object.Get<PopupScaler>()?.PermanentScale ?? 1;
        Rect.SizeDelta = Rect.SizeDelta with
        {
            X = Math.Min(parent.Width - 2 * Margin / scale, MaxWidth / scale) / ownScale - parent.Width,
        };
    }

    protected override void EnableStep() => SizeChanged();
}
