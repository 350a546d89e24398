namespace Engine;

[Flags]
public enum KeyModifiers
{
    None = 0,
    Shift = 1,
    Control = 2,
    Alt = 4,
}

/// <summary>A key that went down, or repeats while it is held.</summary>
public readonly record struct KeyPress(Key Key, KeyModifiers Modifiers = KeyModifiers.None, bool IsRepeat = false)
{
    public bool Shift => Modifiers.HasFlag(KeyModifiers.Shift);
    public bool Control => Modifiers.HasFlag(KeyModifiers.Control);
    public bool Alt => Modifiers.HasFlag(KeyModifiers.Alt);

    /// <summary>Whether the key presses the focused control.</summary>
    public bool IsActivation => Key is Key.Enter or Key.Space;

    /// <summary>Whether the key goes back, as usual on a desktop.</summary>
    public bool IsBack => Key == Key.Escape || (Key == Key.Left && Alt);
}
