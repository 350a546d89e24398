using System.Globalization;
using System.Text;

namespace Tirro.UI;

/// <summary>The lines of a ukulele's wood, some thicker than others, which bend as they go.</summary>
internal static class WoodGrain
{
    /// <summary>So far a line goes until it bends anew.</summary>
    private const float Wave = 420;

    /// <param name="size">Of the square that they fill.</param>
    /// <param name="distance">From one line to the next.</param>
    public static SceneObject Build(float size, float distance) => new("Grain")
    {
        Anchored.Middle(size, size),
        new Icon
        {
            Colour = Theme.Colour("wood/600").WithAlpha(0.1f), Shape =
                new(Lines(distance / size, 1.6f / size, Math.Max(1, (int)MathF.Round(size / Wave)))),
            IsHitTestVisible = false,
        },
    };

    /// <summary>Neighbours bend alike, so that they never cross.</summary>
    private static string Lines(float distance, float thickness, int waves)
    {
        const float whole = IconShape.ViewBoxSize;
        var step = whole / waves;
        StringBuilder lines = new();
        for (var i = 0; i * distance < 1; i++)
        {
            var (y, bow) = (i * distance * whole, 1.2f * distance * whole * MathF.Sin(i * 0.7f));
            var width = thickness * whole * (1 + 0.5f * (i % 3));
            lines.Append(CultureInfo.InvariantCulture, $"M0 {y}");
            for (var x = 0; x < waves; x++)
                Bend(x * step, y, step, bow);
            lines.Append(CultureInfo.InvariantCulture, $"V{y + width}");
            for (var x = waves; x > 0; x--)
                Bend(x * step, y + width, -step, -bow);
            lines.Append('Z');
        }

        return lines.ToString();

        void Bend(float x, float y, float way, float bow) => lines.Append(CultureInfo.InvariantCulture,
            $"C{x + way / 3} {y + bow} {x + way * 2 / 3} {y - bow} {x + way} {y}");
    }
}
