namespace Engine;

/// <summary>A control that is pressed by a click, or by Enter or Space.</summary>
public class Button : Control, IPointerClick
{
    public SceneEvent Clicked { get; init; } = [];

    public void PointerClick(PointerEvent pointer) => Press();

    public override bool KeyPressed(KeyPress key)
    {
        if (!key.IsActivation)
            return false;
        if (!key.IsRepeat)
            PressByKey();
        return true;
    }

    /// <summary>Presses the button by a key. The second half of a double press is ignored if the first half has pressed
    /// another button.</summary>
    internal void PressByKey()
    {
        if (IsUsable && Stage.Running.Keys.TryClaimPress(this))
            Press();
    }

    /// <summary>Presses the button, as a click does.</summary>
    public void Press()
    {
        if (IsUsable)
            Clicked.Raise();
    }
}
