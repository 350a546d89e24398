/*
 * Rows live only while the list is open: the dropdown makes and shows one per option, and a press
 * reports the row's index back to it.
 */
namespace Engine;

/// <summary>A row in the open list of a dropdown.</summary>
public sealed class DropdownRow : Button
{
    private Dropdown? _owner;
    private int _index;

    public TextLabel? Label { get; set; }

    /// <summary>Shown on the chosen row only.</summary>
    public SceneObject? Mark { get; set; }

    public override bool KeyPressed(KeyPress key)
    {
        // Choosing the current value again closes the list and refocuses the dropdown without
        // raising its Changed event.
        if (key.IsBack)
            _owner?.Choose(_owner.Value);
        else if (key.Key is Key.Up or Key.Down)
            FocusOrder.Move(Stage.Running, key.Key == Key.Up ? -1 : 1);
        else
            return base.KeyPressed(key);
        return true;
    }

    /// <summary>
    /// Call once per row, since each call adds another listener.
    /// </summary>
    internal void Show(Dropdown owner, int index)
    {
        _owner = owner;
        _index = index;
        if (Label is not null)
            Label.Text = owner.Options[index];
        if (Mark is not null)
            Mark.Active = index == owner.Value;
        Clicked.AddListener(Choose);
    }

    private void Choose() => _owner?.Choose(_index);
}
