namespace Orvo.UI;

/// <summary>Sets the position and size of its object for each layout type.</summary>
public sealed class UIComponentFreeTransformModifier : BasicUIComponentModifier, IPermanentScale
{
    public required IReadOnlyList<UIComponentFreeTransformConfig> TransformConfigs { get; init; }

    /// <summary>The current scale, from which texts inside determine whether they become too small to read.</summary>
    public float PermanentScale { get; set; } = 1;

    public override void Refresh()
    {
        var config = GetRequired(TransformConfigs, static c => c.LayoutType);
        if (!config.Enabled || RectTransform is not { } rect)
            return;
        var from = config.Transform;
        rect.AnchorMin = Merge(rect.AnchorMin, from.AnchorMin);
        rect.AnchorMax = Merge(rect.AnchorMax, from.AnchorMax);
        rect.Pivot = Merge(rect.Pivot, from.Pivot);
        rect.SizeDelta = Merge(rect.SizeDelta, from.SizeDelta);
        rect.Position = Merge(rect.Position, from.Position);
        rect.Scale = Merge(rect.Scale, from.Scale);
        if (!config.HeightOnly)
        {
            rect.Rotation = from.Rotation;
            this.ChangeScale(from.Scale.X);
        }

        Vector2 Merge(Vector2 current, Vector2 configured) =>
            config.HeightOnly ? current with { Y = configured.Y } : configured;
    }
}
