namespace Engine;

/// <summary>A control that works by keyboard. Tab goes from one to the next in the order of drawing.</summary>
public interface IFocusable
{
    bool CanFocus { get; }

    void FocusChanged(bool focused);

    /// <summary>Handles a key. True if the control has used it.</summary>
    bool KeyPressed(KeyPress key);

    void TextTyped(string text) { }

    /// <summary>Receives the unfinished text of an input method; empty when that is done or cancelled.</summary>
    void TextComposed(string text) { }
}
