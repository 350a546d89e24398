namespace Orvo.UI;

/// <summary>The place of something on one kind of screen, as another rectangle has it.</summary>
public sealed record UIComponentFreeTransformConfig(LayoutType LayoutType, RectNode Transform)
{
    public bool Enabled { get; init; } = true;

    /// <summary>Takes only what concerns the height.</summary>
    public bool HeightOnly { get; init; }
}
