namespace Orvo.UI;

/// <summary>The space that an object asks for in one layout type.</summary>
public sealed record UIComponentLayoutElementConfig(LayoutType LayoutType, LayoutElement LayoutElement);

/// <summary>Sets the space that its object asks for, depending on the current layout type.</summary>
public sealed class UIComponentLayoutElementModifier : BasicUIComponentModifier
{
    public required IReadOnlyList<UIComponentLayoutElementConfig> LayoutElementConfigs { get; init; }

    public override void Refresh()
    {
        var from = GetRequired(LayoutElementConfigs, static c => c.LayoutType).LayoutElement;
        if (Object.Get<LayoutElement>() is not { } element)
            return;
        element.Ignored = from.Ignored;
        element.LayoutPriority = from.LayoutPriority;
        element.Min = from.Min;
        element.Preferred = from.Preferred;
        element.Flexible = from.Flexible;
    }
}
