namespace Engine;

/// <summary>Where the content is, by its edges in the viewport.</summary>
public partial class ScrollView
{
    /// <summary>From 0 at the left and the bottom to 1 at the right and the top.</summary>
    [Derived]
    public Vector2 NormalisedPosition
    {
        get => new(Normalised(0), Normalised(1));
        set
        {
            RoomAbove = 0;
            for (var axis = 0; axis < 2; axis++)
                Move(axis, Overhang(axis) is var over and > 0 ? EdgeGap(axis) - value[axis] * over : WayBack(axis));
        }
    }

    /// <summary>So far below the view's upper edge the content may rest, until somebody has moved it.</summary>
    public float RoomAbove { get; set; }

    private void Move(int axis, float way)
    {
        if (way == 0)
            return;
        var position = Content.Position;
        position[axis] += way;
        Content.Position = position;
    }

    /// <summary>How much of the content does not fit.</summary>
    private float Overhang(int axis)
    {
        var (min, max) = Content.Extent(Content.ToParent, axis);
        return max - min - Viewport.Size[axis];
    }

    /// <summary>How far the content's lower or left edge is from the viewport's.</summary>
    private float EdgeGap(int axis) => Viewport.Min[axis] - Content.Extent(Content.ToParent, axis).Min;

    private float Normalised(int axis)
    {
        var over = Overhang(axis);
        return over > 0 ? EdgeGap(axis) / over : axis == 1 ? 1 : 0;
    }

    /// <summary>How far the content may move down or left, and up or right.</summary>
    private (float ToMin, float ToMax) Room(int axis)
    {
        var (min, max) = Content.Extent(Content.ToParent, axis);
        return (Math.Min(0, Viewport.Max[axis] - max), Math.Max(0, Viewport.Min[axis] - min));
    }

    /// <summary>From where the content is to where it may be. What fits stands at the top and at the left.</summary>
    private float WayBack(int axis)
    {
        var (min, max) = Content.Extent(Content.ToParent, axis);
        var (from, to) = (Viewport.Min[axis], Viewport.Max[axis] - (axis == 1 ? RoomAbove : 0));
        if (max - min <= Viewport.Size[axis])
            return axis == 1 ? to - max : from - min;
        var back = min > from ? from - min : max < to ? to - max : 0;
        // What long contents are off by rounding is no reason to move.
        return MathF.Abs(back) < 0.01f + (max - min) * 2e-7f ? 0 : back;
    }
}
