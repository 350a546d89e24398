namespace Orvo.UI;

/// <summary>Shows its object only in some layout types, or in all others. The owner of the page calls it when the
/// layout type changes, since it couldn't notice that itself while its object is hidden.</summary>
public sealed class UIComponentVisibilityModifier : Component
{
    /// <summary>Whether the object is shown in the <see cref="LayoutTypes"/>, or in all others.</summary>
    public bool ShouldBeVisible { get; init; } = true;

    public IReadOnlyList<LayoutType> LayoutTypes { get; init; } = [];

    public bool VisibleForLayoutType(LayoutType currentLayoutType) =>
        LayoutTypes.Any(type => LayoutManager.IsLayoutCompatible(currentLayoutType, type)) == ShouldBeVisible;

    public void UpdateVisibility(LayoutType currentLayoutType) =>
        Object.Active = VisibleForLayoutType(currentLayoutType);
}
