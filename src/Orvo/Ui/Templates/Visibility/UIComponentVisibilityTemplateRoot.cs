namespace Orvo.UI;

/// <summary>Shows and hides the parts of a template that are only for some layout types, whenever the layout type
/// changes.</summary>
public sealed class UIComponentVisibilityTemplateRoot : BasicUIComponentModifier
{
    public override void Refresh()
    {
        foreach (var part in Object.GetAllBelow<UIComponentVisibilityModifier>(withInactive: true))
            part.UpdateVisibility(LayoutManager.CurrentLayoutType);
    }
}
