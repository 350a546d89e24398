namespace Orvo.UI;

/// <summary>Tells everything below a template's root on what kind of screen it is, the inactive parts
/// included.</summary>
public sealed class UIComponentVisibilityTemplateRoot : BasicUIComponentModifier
{
    public override void Refresh()
    {
        foreach (var part in Object.GetAllBelow<UIComponentVisibilityModifier>(withInactive: true))
            part.UpdateVisibility(LayoutManager.CurrentLayoutType);
    }
}
