namespace Tirro.UI;

/// <summary>Keeps what stands by itself, as a long button does, as narrow as forms are, in the middle of its
/// place.</summary>
internal sealed class FormWidth : Component, ISizeChanged
{
    public void SizeChanged()
    {
        if (Object.Parent?.Get<RectNode>() is { } place)
            Rect.SizeDelta = Rect.SizeDelta with
            {
                X = -Math.Max(2 * PageFrame.Margin, place.Width - ReadingWidth.Form),
            };
    }

    protected override void EnableStep() => SizeChanged();
}
