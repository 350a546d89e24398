namespace Orvo.UI;

/// <summary>The settings of a column on one kind of screen.</summary>
public sealed record UIComponentVerticalLayoutGroupConfig(LayoutType LayoutType, VerticalGroup VerticalLayoutGroup);

/// <summary>Arranges the column on its object in another way on each kind of screen.</summary>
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
