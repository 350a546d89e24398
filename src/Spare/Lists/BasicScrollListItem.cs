namespace Orvo.UI.Visual;

/// <summary>The base of list items, which keeps their position and selection.</summary>
public abstract class BasicScrollListItem : BasicBehaviour, IScrollListItem
{
    private bool _selected;

    public Action<IScrollListItem>? OnSelection { get; set; }

    public int Type { get; set; }

    public int Position { get; set; }

    public float Height { get; set; }

    public RectNode Transform => Rect;

    public bool Selected
    {
        get => _selected;
        set
        {
            if (_selected == value)
                return;
            _selected = value;
            if (value)
                OnSelection?.Invoke(this);
            // A callback may have changed the selection.
            OnSelectionStateChanged(_selected);
        }
    }

    /// <summary>Called when the selection changes. Subclasses change their style.</summary>
    protected virtual void OnSelectionStateChanged(bool selected) { }
}

/// <summary>An item of a list in which all items have the same type.</summary>
public class UniformScrollListItem : BasicScrollListItem
{
    /// <summary>Called when the user selects the item.</summary>
    public Action<IScrollListItem>? OnUniformScrollListItemSelected { get; set; }
}

/// <summary>An item that shows more while it is edited.</summary>
public class EditableScrollListItem : UniformScrollListItem
{
    public required SceneObject EditingContainer { get; init; }

    public Action<IScrollListItem>? OnEditAction { get; set; }

    public bool Editing
    {
        get => EditingContainer.Active;
        set => EditingContainer.Active = value;
    }

    public void SetEditing(bool editing) => Editing = editing;

    public void OnEdit() => OnEditAction?.Invoke(this);
}
