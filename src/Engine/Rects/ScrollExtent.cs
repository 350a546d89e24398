namespace Engine;

/// <summary>Computes how far the content of a scroll view is scrolled, and how far it can move. The space <paramref
/// name="topInset"/> may stay empty above it.</summary>
internal readonly struct ScrollExtent(RectNode view, RectNode content, float topInset)
{
    /// <summary>Returns how much larger the content is than the view.</summary>
    public float Overhang(int axis)
    {
        var (min, max) = content.Extent(content.ToParent, axis);
        return max - min - view.Size[axis];
    }

    /// <summary>Returns how far the content extends beyond the view's left or lower edge.</summary>
    public float EdgeGap(int axis) => view.Min[axis] - content.Extent(content.ToParent, axis).Min;

    /// <summary>Returns the scroll position, from 0 at the left or the bottom to 1 at the right or the top.</summary>
    public float NormalisedPosition(int axis)
    {
        var overhang = Overhang(axis);
        return overhang > 0 ? EdgeGap(axis) / overhang : axis == 1 ? 1 : 0;
    }

    /// <summary>Returns how far the content can move to the left or down (negative), and to the right or up.</summary>
    public (float ToMin, float ToMax) MovementRange(int axis)
    {
        var (min, max) = content.Extent(content.ToParent, axis);
        return (Math.Min(0, view.Max[axis] - max), Math.Max(0, view.Min[axis] - min));
    }

    /// <summary>Returns the distance by which the content has to move to be within its bounds. Content that fits is
    /// aligned to the top left.</summary>
    public float DistanceToBounds(int axis)
    {
        var (min, max) = content.Extent(content.ToParent, axis);
        var from = view.Min[axis];
        var to = view.Max[axis] - (axis == 1 ? topInset : 0);
        if (max - min <= view.Size[axis])
            return axis == 1 ? to - max : from - min;
        var distance = min > from ? from - min : max < to ? to - max : 0;
        // Ignores rounding errors, which grow with the length of the content.
        return MathF.Abs(distance) < 0.01f + (max - min) * 2e-7f ? 0 : distance;
    }
}
