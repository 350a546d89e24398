using System.Globalization;
using System.Text;

namespace Tirro.UI;

/// <summary>Draws the grain of a ukulele's wood.</summary>
internal static class WoodGrain
{
    /// <summary>The length after which a line repeats its curve.</summary>
    private const float Wave = 420;

    /// <summary>Builds the grain.</summary>
    /// <param name="size">The size of the square.</param>
    /// <param name="distance">The distance between lines.</param>
    public static SceneObject Build(float size, float distance) => new("Grain")
    {
        Anchored.Middle(size, size),
        new Icon
        {
            Colour = Theme.Colour("wood/600").WithAlpha(0.1f),
            Shape = new(Lines(distance / size, 1.6f / size, Math.Max(1, (int)MathF.Round(size / Wave)))),
            IsHitTestVisible = false,
        },
    };

    /// <summary>Creates the path of the lines. Neighbours have similar curves, so that they never cross.</summary>
    private static string Lines(float distance, float thickness, int waves)
    {
        const float size = IconShape.ViewBoxSize;
        var step = size / waves;
        StringBuilder lines = new();
        for (var i = 0; i * distance < 1; i++)
        {
            var y = i * distance * size;
            var bow = 1.2f * distance * size * MathF.Sin(i * 0.7f);
            var lineWidth = thickness * size * (1 + 0.5f * (i % 3));
            lines.Append(CultureInfo.InvariantCulture, $"M0 {y}");
            for (var x = 0; x < waves; x++)
                Bend(x * step, y, step, bow);
            lines.Append(CultureInfo.InvariantCulture, $"V{y + lineWidth}");
            for (var x = waves; x > 0; x--)
                Bend(x * step, y + lineWidth, -step, -bow);
            lines.Append('Z');
        }

        return lines.ToString();

        // One wave, first to one side and then to the other.
        void Bend(float x, float y, float width, float bow) => lines.Append(CultureInfo.InvariantCulture,
            $"C{x + width / 3} {y + bow} {x + width * 2 / 3} {y - bow} {x + width} {y}");
    }
}
