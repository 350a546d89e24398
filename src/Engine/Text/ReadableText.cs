namespace Engine;

/// <summary>Draws its object smaller or larger for as long as the window keeps its shape, unlike a movement, which
/// passes.</summary>
public interface IPermanentScale
{
    /// <summary>Changed through <see cref="ReadableText.ChangeScale"/>.</summary>
    float PermanentScale { get; set; }
}

/// <summary>The least size of type that can be read. In a small window parts of a page are drawn smaller, and small
/// texts in them are then set larger.</summary>
public static class ReadableText
{
    /// <summary>Everything below is drawn at this scale from now on.</summary>
    public static void ChangeScale<T>(this T part, float scale) where T : Component, IPermanentScale
    {
        if (part.PermanentScale == scale)
            return;
        part.PermanentScale = scale;
        FitBelow(part.Object);
    }

    internal static void FitBelow(SceneObject target)
    {
        foreach (var label in target.GetAllBelow<TextLabel>())
            label.FitToScale();
    }

    /// <summary>In the units of this object.</summary>
    internal static float MinSizeOn(SceneObject target)
    {
        var (scale, least) = (1f, 0f);
        for (var at = target; at is not null; at = at.Parent)
        {
            foreach (var component in at.ComponentList)
            {
                if (component is IPermanentScale { PermanentScale: > 0 } part)
                    scale *= part.PermanentScale;
                else if (component is Canvas { MinTextSize: > 0 } canvas)
                    least = canvas.MinTextSize * Stage.Running.Surface.Density / (scale * canvas.Scale);
            }
        }

        return least;
    }
}
