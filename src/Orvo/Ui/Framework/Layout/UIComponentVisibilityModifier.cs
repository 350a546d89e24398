namespace Orvo.UI;

/// <summary>Shows its object only in some layout types, or in all others. An inactive object isn't notified, so the
/// owner of the page has to pass the layout type on.</summary>
public sealed class UIComponentVisibilityModifier : Component
{
    public bool ShouldBeVisible { get; init; } = true;

    public IReadOnlyList<LayoutType> LayoutTypes { get; init; } = [];

    public bool VisibleForLayoutType(LayoutType currentLayoutType) =>
        LayoutTypes.Any(type => LayoutManager.IsLayoutCompatible(currentLayoutType, type)) == ShouldBeVisible;

    public void UpdateVisibility(LayoutType currentLayoutType) =>
        Object.Active = VisibleForLayoutType(currentLayoutType);
}
