namespace Engine;

public enum ControlState
{
    Normal,
    Hovered,
    Focused,
    Pressed,
    Disabled,
}
