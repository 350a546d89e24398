namespace Engine;

// Measures how much space objects ask for.
public sealed partial class Layout
{
    /// <summary>Returns the width (axis 0) or height (axis 1) that the components of an object ask for. A layout group
    /// asks for that of its children.</summary>
    public static LayoutSize Measure(SceneObject target, int axis)
    {
        var min = new PrioritisedValue();
        var preferred = new PrioritisedValue();
        var flexible = new PrioritisedValue();
        // Not over an enumerator, since an object may get its rectangle while it is measured.
        var components = target.ComponentList;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is ILayoutElement element && components[i].Enabled)
            {
                var size = element.Measure(axis);
                min.Offer(size.Min, element.LayoutPriority);
                preferred.Offer(size.Preferred, element.LayoutPriority);
                flexible.Offer(size.Flexible, element.LayoutPriority);
            }
        }

        return new(min.Value, Math.Max(min.Value, preferred.Value), flexible.Value);
    }

    /// <summary>A value that several components may ask for. The one with the highest priority wins.</summary>
    private struct PrioritisedValue()
    {
        private int _priority = int.MinValue;

        public float Value { get; private set; }

        public void Offer(float value, int priority)
        {
            if (value < 0 || priority < _priority)
                return;
            Value = priority > _priority ? value : Math.Max(Value, value);
            _priority = priority;
        }
    }
}
