namespace Engine;

/// <summary>A control that is pressed by a click, or by Enter or Space.</summary>
public class Button : Control, IPointerClick
{
    public SceneEvent Clicked { get; init; } = [];

    /// <summary>Whether a double click or a double press of a key counts once. Meant for a button that stays where it is
    /// while it leads from one step to the next, so that none is skipped.</summary>
    public bool CountsDoubleClickOnce { get; set; }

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
