namespace Orvo.UI;

/// The settings of a column on one kind of screen.
public sealed record UIComponentVerticalLayoutGroupConfig(LayoutType LayoutType, VerticalGroup VerticalLayoutGroup);

/// Arranges the column on its object in another way on each kind of screen.
public sealed class UIComponentVerticalLayoutGroupModifier : BasicUIComponentModifier
{
    public required IReadOnlyList<UIComponentVerticalLayoutGroupConfig> LayoutElementConfigs { get; init; }

    public override void Refresh()
    {
        var from = Required(LayoutElementConfigs, static c => c.LayoutType).VerticalLayoutGroup;
        if (Object.Get<VerticalGroup>() is not { } group)
            return;
        (group.Padding, group.Spacing, group.Alignment) = (from.Padding, from.Spacing, from.Alignment);
        (group.Reverse, group.ControlSize) = (from.Reverse, from.ControlSize);
        (group.UseScale, group.ForceExpand) = (from.UseScale, from.ForceExpand);
    }
}
