namespace Tirro.UI;

/// <summary>Keeps what stands by itself, as a long button does, as narrow as forms are, in the middle of its
/// place.</summary>
internal sealed class FormWidth : Component, ISizeChanged
{
    public float Widest { get; init; } = ReadingWidth.Form;

    public float Margin { get; init; } = PageFrame.Margin;

    public void SizeChanged()
    {
        if (Object.Parent?.Get<RectNode>() is { } place)
            Rect.SizeDelta = Rect.SizeDelta with
            {
                X = -Math.Max(2 * Margin, place.Width - Widest),
            };
    }

    protected override void EnableStep() => SizeChanged();
}
