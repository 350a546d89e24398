namespace Engine;

/// <summary>Where a scrolled content is, and where it may go, by its edges in the view. It may rest so far below the
/// upper one.</summary>
internal readonly struct ScrollExtent(RectNode view, RectNode content, float above)
{
    /// <summary>How much of the content does not fit.</summary>
    public float Overhang(int axis)
    {
        var (min, max) = content.Extent(content.ToParent, axis);
        return max - min - view.Size[axis];
    }

    /// <summary>How far the content's lower or left edge is from the view's.</summary>
    public float EdgeGap(int axis) => view.Min[axis] - content.Extent(content.ToParent, axis).Min;

    /// <summary>From 0 at the left or the bottom to 1 at the right or the top.</summary>
    public float Normalised(int axis)
    {
        var over = Overhang(axis);
        return over > 0 ? EdgeGap(axis) / over : axis == 1 ? 1 : 0;
    }

    /// <summary>How far the content may move down or left, and up or right.</summary>
    public (float ToMin, float ToMax) MovementRange(int axis)
    {
        var (min, max) = content.Extent(content.ToParent, axis);
        return (Math.Min(0, view.Max[axis] - max), Math.Max(0, view.Min[axis] - min));
    }

    /// <summary>From where the content is to where it may be. What fits stands at the top and at the left.</summary>
    public float DistanceToBounds(int axis)
    {
        var (min, max) = content.Extent(content.ToParent, axis);
        var (from, to) = (view.Min[axis], view.Max[axis] - (axis == 1 ? above : 0));
        if (max - min <= view.Size[axis])
            return axis == 1 ? to - max : from - min;
        var back = min > from ? from - min : max < to ? to - max : 0;
        // What long contents are off by rounding is no reason to move.
        return MathF.Abs(back) < 0.01f + (max - min) * 2e-7f ? 0 : back;
    }
}
