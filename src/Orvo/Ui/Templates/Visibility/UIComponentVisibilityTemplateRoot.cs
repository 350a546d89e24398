namespace Orvo.UI;

/// <summary>Passes the layout type to everything below a template's root, also to inactive objects.</summary>
public sealed class UIComponentVisibilityTemplateRoot : BasicUIComponentModifier
{
    public override void Refresh()
    {
        foreach (var part in Object.GetAllBelow<UIComponentVisibilityModifier>(withInactive: true))
            part.UpdateVisibility(LayoutManager.CurrentLayoutType);
    }
}
