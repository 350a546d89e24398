namespace Orvo.UI;

/// <summary>The position and size of an object for one layout type, copied from another rectangle.</summary>
public sealed record UIComponentFreeTransformConfig(LayoutType LayoutType, RectNode Transform)
{
    public bool Enabled { get; init; } = true;

    /// <summary>Whether only the vertical values are copied.</summary>
    public bool HeightOnly { get; init; }
}
