namespace Engine;

public sealed partial class Layout
{
    /// <summary>What the object would like to be, by its components or those below it.</summary>
    public static LayoutSize Measure(SceneObject target, int axis)
    {
        var (min, preferred, flexible) = (new PrioritisedValue(), new PrioritisedValue(), new PrioritisedValue());
        // An object may get its rectangle while it is measured.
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

    /// <summary>One value that several components may wish for.</summary>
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
