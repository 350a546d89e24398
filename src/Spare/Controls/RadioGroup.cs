/*
 * Switches the whole list off before it switches the chosen object on, since the reverse order
 * would hide a listed choice again.
 */
namespace Orvo.UI.Visual;

/// <summary>Activates one of several objects.</summary>
public sealed class RadioGroup : Behaviour
{
    public List<SceneObject> Items { get; set; } = [];

    public void ActivateItem(SceneObject item)
    {
        HideAllItems();
        item.Active = true;
    }

    public void HideAllItems()
    {
        foreach (var item in Items)
            item.Active = false;
    }
}
