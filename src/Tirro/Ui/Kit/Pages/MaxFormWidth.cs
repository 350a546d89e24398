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
        Rect.SizeDelta = Rect.SizeDelta with
        {
            X = -Math.Max(2 * Margin / scale, parent.Width - MaxWidth / scale),
        };
    }

    protected override void EnableStep() => SizeChanged();
}
