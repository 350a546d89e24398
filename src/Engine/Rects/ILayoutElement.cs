namespace Engine;

/// <summary>A component that asks for space in a layout group. If an object has several, each value is taken from the
/// one with the highest priority that sets it.</summary>
public interface ILayoutElement
{
    int LayoutPriority => 0;

    /// <summary>Returns the space that the component asks for: its width (axis 0) or height (axis 1).</summary>
    LayoutSize Measure(int axis);
}
