namespace Engine;

/// <summary>A control that can have the keyboard focus. The Tab key moves the focus in the order of the
/// objects.</summary>
public interface IFocusable
{
    bool CanFocus { get; }

    void FocusChanged(bool focused);

    /// <summary>Handles a key. Returns true if the control has used it.</summary>
    bool KeyPressed(KeyPress key);

    void TextTyped(string text) { }

    /// <summary>Receives the unfinished text of an input method; empty when that is done or cancelled.</summary>
    void TextComposed(string text) { }
}
