namespace Engine;

/// <summary>A control that works by keyboard. Tab goes from one to the next in the order of drawing.</summary>
public interface IFocusable
{
    bool CanFocus { get; }

    void FocusChanged(bool focused);

    /// <summary>True if the control has used the key.</summary>
    bool KeyPressed(KeyPress key);

    void TextTyped(string text) { }

    /// <summary>What an input method has put together so far; empty when it is done or was left.</summary>
    void TextComposed(string text) { }
}
