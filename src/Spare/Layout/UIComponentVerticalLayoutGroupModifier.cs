namespace Orvo.UI;

/// <summary>The settings of a column for one layout type.</summary>
public sealed record UIComponentVerticalLayoutGroupConfig(LayoutType LayoutType, VerticalGroup VerticalLayoutGroup);

/// <summary>Applies the settings for the current layout type to the column on its object.</summary>
public sealed class UIComponentVerticalLayoutGroupModifier : BasicUIComponentModifier
{
    public required IReadOnlyList<UIComponentVerticalLayoutGroupConfig> LayoutElementConfigs { get; init; }

    public override void Refresh()
    {
        var from = GetRequired(LayoutElementConfigs, static c => c.LayoutType).VerticalLayoutGroup;
        if (Object.Get<VerticalGroup>() is not { } group)
            return;
        group.Padding = from.Padding;
        group.Spacing = from.Spacing;
        group.Alignment = from.Alignment;
        group.Reverse = from.Reverse;
        group.ControlSize = from.ControlSize;
        group.UseScale = from.UseScale;
        group.ForceExpand = from.ForceExpand;
    }
}
