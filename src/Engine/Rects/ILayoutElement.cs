namespace Engine;

/// <summary>A component that wants room. Of several on one object the highest priority decides, value by
/// value.</summary>
public interface ILayoutElement
{
    int LayoutPriority => 0;

    LayoutSize Measure(int axis);
}
