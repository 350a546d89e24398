namespace Spare;

/// <summary>A rectangle that several objects share.</summary>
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
