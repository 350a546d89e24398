namespace Engine;

/// <summary>The state in which a control is shown.</summary>
public enum ControlState
{
    Normal,
    Hovered,
    Focused,
    Pressed,
    Disabled,
}
