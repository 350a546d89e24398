namespace Orvo.UI;

/// <summary>The room that something wants on one kind of screen.</summary>
public sealed record UIComponentLayoutElementConfig(LayoutType LayoutType, LayoutElement LayoutElement);

/// <summary>Lets its object want other room on each kind of screen.</summary>
public sealed class UIComponentLayoutElementModifier : BasicUIComponentModifier
{
    public required IReadOnlyList<UIComponentLayoutElementConfig> LayoutElementConfigs { get; init; }

    public override void Refresh()
    {
        var from = Required(LayoutElementConfigs, static c => c.LayoutType).LayoutElement;
        if (Object.Get<LayoutElement>() is not { } element)
            return;
        element.Ignored = from.Ignored;
        element.LayoutPriority = from.LayoutPriority;
        element.Min = from.Min;
        element.Preferred = from.Preferred;
        element.Flexible = from.Flexible;
    }
}
