namespace Orvo.UI;

/// <summary>Shows its object only on some kinds of screens, or on all others. An inactive object hears nothing, so
/// whoever holds the page passes the kind on.</summary>
public sealed class UIComponentVisibilityModifier : Component
{
    public bool ShouldBeVisible { get; init; } = true;

    public IReadOnlyList<LayoutType> LayoutTypes { get; init; } = [];

    public bool VisibleForLayoutType(LayoutType currentLayoutType) =>
        LayoutTypes.Any(type => LayoutManager.IsLayoutCompatible(currentLayoutType, type)) == ShouldBeVisible;

    public void UpdateVisibility(LayoutType currentLayoutType) =>
        Object.Active = VisibleForLayoutType(currentLayoutType);
}
