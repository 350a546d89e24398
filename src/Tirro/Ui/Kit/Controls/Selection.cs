namespace Tirro.UI;

/// <summary>Builds cards that can be selected.</summary>
internal static class Selection
{
    public static SceneObject Card(string name, float radius, Toggle toggle) => new(name)
    {
        new RoundedImage { Radius = radius, Shadow = Theme.Elevation("1") }, toggle, new FocusRing { Radius = radius },
        new HoverShade { Radius = radius },
    };

    /// <summary>The highlight of a selected card.</summary>
    public static RoundedImage Background(float radius) => new()
    {
        Radius = radius, Colour = Theme.Colour("blue/50"), Border = 2, BorderColour = Theme.Colour("border-selected"),
    };
}
