namespace Spare;

/// <summary>Whether the settings are for a row or a column.</summary>
public enum LayoutGroupType
{
    Horizontal = 0,
    Vertical = 1,
}

/// <summary>The settings of a row or a column.</summary>
public sealed record LayoutGroupConfig(
    LayoutGroupType Type, float Spacing, Vector2 ChildAlignment, bool ChildForceExpandWidth,
    bool ChildForceExpandHeight, bool ChildControlWidth, bool ChildControlHeight, bool ChildScaleWidth,
    bool ChildScaleHeight, Padding Padding);
