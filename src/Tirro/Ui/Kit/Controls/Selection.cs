using Tirro.UI;

namespace Tirro.Rewards;

/// <summary>Cards of which some are chosen.</summary>
internal static class Selection
{
    public static SceneObject Card(string name, float radius, Toggle toggle) => new(name)
    {
        new RoundedImage { Radius = radius, Shadow = Theme.Elevation("1") }, toggle, new FocusRing { Radius = radius },
        new HoverShade { Radius = radius },
    };

    /// <summary>Lies on the card while it is chosen.</summary>
    public static RoundedImage Background(float radius) => new()
    {
        Radius = radius, Colour = Theme.Colour("blue/50"), Border = 2, BorderColour = Theme.Colour("border-selected"),
    };
}
