namespace Engine;

/// <summary>The keys that the application knows by name; typed text arrives as text.</summary>
public enum Key
{
    Unknown,
    Enter,
    Escape,
    Backspace,
    Tab,
    Space,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    PageUp,
    PageDown,
    F1,
    F2,
    F3,
    F4,
    F5,
    F12,
    A,
    C,
    V,
    X,
    Y,
    Z,
}
