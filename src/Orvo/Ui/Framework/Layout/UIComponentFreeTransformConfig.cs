namespace Orvo.UI;

/// The place of something on one kind of screen, as another rectangle has it.
public sealed record UIComponentFreeTransformConfig(LayoutType LayoutType, RectNode Transform)
{
    public bool Enabled { get; init; } = true;

    /// Takes only what concerns the height.
    public bool HeightOnly { get; init; }
}
