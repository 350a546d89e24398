namespace Orvo.UI.Visual;

/// <summary>Makes a list a single stop for the Tab key, and scrolls it by the keys for scrolling. For lists that always
/// stop at a position.</summary>
internal sealed class ScrollListKeyControl : Control
{
    public ScrollList? List { get; set; }

    public override bool KeyPressed(KeyPress key) =>
        IsUsable && key.Modifiers == KeyModifiers.None && List?.ScrollByKey(key.Key) == true;
}
