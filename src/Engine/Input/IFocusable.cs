namespace Engine;

/// A control that works by keyboard. Tab goes from one to the next in the order of drawing.
public interface IFocusable
{
    bool CanFocus { get; }

    void FocusChanged(bool focused);

    /// True if the control has used the key.
    bool KeyPressed(KeyPress key);

    void TextTyped(string text) { }

    /// What an input method has put together so far; empty when it is done or was left.
    void TextComposed(string text) { }
}
