namespace Engine;

/// <summary>A component that scales its object to fit the window. Texts below it are enlarged if this would make them
/// too small. Animated scales don't count.</summary>
public interface IPermanentScale
{
    /// <summary>The scale, where 0 counts as none. Set it through <see cref="ReadableText.ChangeScale"/>.</summary>
    float PermanentScale { get; set; }
}

/// <summary>Enforces a minimum text size: small texts in objects that are scaled down, as in a small window, are set
/// larger.</summary>
public static class ReadableText
{
    /// <summary>Sets the scale at which everything below the component is drawn.</summary>
    public static void ChangeScale<T>(this T component, float scale) where T : Component, IPermanentScale
    {
        if (component.PermanentScale == scale)
            return;
        component.PermanentScale = scale;
        FitBelow(component.Object);
    }

    /// <summary>Adapts all texts below this object to a new scale or minimum size.</summary>
    internal static void FitBelow(SceneObject target)
    {
        foreach (var label in target.GetAllBelow<TextLabel>())
            label.FitToScale();
    }

    /// <summary>Returns the minimum text size in the units of this object, or 0 if there is none.</summary>
    internal static float MinSizeOn(SceneObject target)
    {
        var scale = 1f;
        var minSize = 0f;
        for (var ancestor = target; ancestor is not null; ancestor = ancestor.Parent)
        {
            foreach (var component in ancestor.ComponentList)
            {
                if (component is IPermanentScale { PermanentScale: > 0 } scaled)
                    scale *= scaled.PermanentScale;
                else if (component is Canvas { MinTextSize: > 0 } canvas)
                    minSize = canvas.MinTextSize * Stage.Running.Surface.Density / (scale * canvas.Scale);
            }
        }

        return minSize;
    }
}
