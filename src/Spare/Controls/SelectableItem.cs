/*
 * Assigning true to an item's Selected property raises its event, on which the group deselects the
 * other items and then publishes the selected id. In the other direction, a change of the
 * published id selects the matching item.
 */
namespace Orvo.UI.Visual.ButtonGroups;

/// <summary>An item with a normal and a selected style.</summary>
public sealed class SelectableItem : Behaviour
{
    public string Id { get; set; } = "";

    public required SceneObject NormalItem { get; set; }

    public required SceneObject SelectedItem { get; set; }

    public SceneEvent OnSelected { get; } = new();

    public SceneEvent OnDeselected { get; } = new();

    /// <summary>
    /// Raises an event on every assignment, even if the value stays the same.
    /// </summary>
    public bool Selected
    {
        get => SelectedItem.Active;
        set
        {
            NormalItem.Active = !value;
            SelectedItem.Active = value;
            (value ? OnSelected : OnDeselected).Raise();
        }
    }
}

/// <summary>Keeps at most one of its items selected, and provides its id.</summary>
public sealed class SelectableItemsGroup : Behaviour
{
    public List<SelectableItem> Items { get; set; } = [];

    public Observable<string?> SelectedId { get; } = new();

    public SelectableItem? ItemById(string? id) => Items.Find(i => i.Id == id);

    public void SelectItem(string id) => ItemById(id)?.Selected = true;

    protected override void WakeStep()
    {
        if (Items.Count == 0)
            Items = Object.GetAllBelow<SelectableItem>();
        // Only the items that are in the list at this point are followed.
        foreach (var item in Items)
            item.OnSelected.AddListener(() => DeselectOthers(item));
        SelectedId.Subscribe(SelectOnly, ObservableSubscription.Hot);
    }

    private void DeselectOthers(SelectableItem selected)
    {
        foreach (var item in Items)
        {
            if (item != selected)
                item.Selected = false;
        }

        // Read after the others are off, because the search returns the first selected item, which
        // could otherwise be the previous one.
        SelectedId.Value = Items.Find(static i => i.Selected)?.Id;
    }

    /// <summary>
    /// Null or an unknown id deselects all items.
    /// </summary>
    private void SelectOnly(string? id)
    {
        if (ItemById(id) is { } item)
        {
            item.Selected = true;
        }
        else
        {
            foreach (var deselected in Items)
                deselected.Selected = false;
        }
    }
}
