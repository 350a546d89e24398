namespace Engine;

/// <summary>A component that asks for space. Of several on one object, the one with the highest priority decides, value
/// by value.</summary>
public interface ILayoutElement
{
    int LayoutPriority => 0;

    LayoutSize Measure(int axis);
}
