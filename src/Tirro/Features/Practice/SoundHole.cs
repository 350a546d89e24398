using System.Globalization;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Draws the sound hole of a ukulele, with its rosette.</summary>
internal static class SoundHole
{
    private const int InlayCount = 44;

    /// <summary>The inlays of the rosette are light and dark by turns.</summary>
    private static readonly Lazy<IconShape> LightInlays = new(static () => DrawRosette(0));
    private static readonly Lazy<IconShape> DarkInlays = new(static () => DrawRosette(1));

    public static SceneObject Build(float size) => new("Sound hole")
    {
        Anchored.Middle(size, size),
        new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("wood/600") },
        BuildRing(0.966f, size), BuildRing(0.801f, size),
        new SceneObject("Hole")
        {
            Anchored.Middle(0.753f * size, 0.753f * size),
            new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("wood/900") },
        },
        new SceneObject("Inlays") { new Icon { Shape = LightInlays.Value, Colour = Theme.Colour("coral/200") } },
        new SceneObject("Inlays") { new Icon { Shape = DarkInlays.Value, Colour = Theme.Colour("accent1") } },
    };

    private static SceneObject BuildRing(float relativeSize, float size) => new("Ring")
    {
        Anchored.Middle(relativeSize * size, relativeSize * size),
        new Ring { Thickness = 0.0103f * size, Colour = Theme.Colour("diagram-light") },
    };

    /// <summary>Draws every second inlay of the rosette.</summary>
    /// <param name="first">The index of the first one, 0 or 1.</param>
    private static IconShape DrawRosette(int first)
    {
        const float middle = IconShape.ViewBoxSize / 2;
        const float innerRadius = 0.84f * middle;
        const float outerRadius = 0.93f * middle;
        const float halfWidth = 0.022f * middle;
        return new(string.Concat(Enumerable.Range(0, InlayCount / 2).Select(i =>
        {
            var (sin, cos) = MathF.SinCos((2 * i + first) * MathF.Tau / InlayCount);
            Vector2 direction = new(sin, -cos);
            var side = new Vector2(cos, sin) * halfWidth;
            Vector2 centre = new(middle);
            // An inlay is a bar with round ends. Its outline goes out on one side, and back on the other.
            var a = centre + direction * innerRadius - side;
            var b = centre + direction * outerRadius - side;
            var c = centre + direction * outerRadius + side;
            var d = centre + direction * innerRadius + side;
            return string.Create(
                CultureInfo.InvariantCulture,
                $"M{a.X} {a.Y}L{b.X} {b.Y}A{halfWidth} {halfWidth} 0 0 1 {c.X} {c.Y}L{d.X} {d.Y}")
                + string.Create(CultureInfo.InvariantCulture, $"A{halfWidth} {halfWidth} 0 0 1 {a.X} {a.Y}Z");
        })));
    }
}
