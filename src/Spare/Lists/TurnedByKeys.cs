namespace Orvo.UI.Visual;

/// <summary>Makes a list that always rests on a position one stop for the Tab key; the keys that scroll a page turn
/// it.</summary>
internal sealed class TurnedByKeys : Control
{
    public ScrollList? List { get; set; }

    public override bool KeyPressed(KeyPress key) =>
        IsUsable && key.Modifiers == KeyModifiers.None && List?.ScrollByKey(key.Key) == true;
}
