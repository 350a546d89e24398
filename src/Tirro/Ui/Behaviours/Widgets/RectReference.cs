namespace Tirro.Shell;

/// A rectangle that several objects share.
public sealed class RectReference
{
    public RectNode? Rect { get; set; }

    public Action? OnValueChange { get; set; }

    public void SetRect(RectNode? rect)
    {
        Rect = rect;
        OnValueChange?.Invoke();
    }
}
