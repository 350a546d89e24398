using System.Globalization;
using System.Text;

namespace Tirro.UI;

/// <summary>The lines of a ukulele's wood, some thicker than others, which bend as they go.</summary>
internal static class WoodGrain
{
    /// <param name="size">Of the square that they fill.</param>
    /// <param name="distance">From one line to the next.</param>
    public static SceneObject Build(float size, float distance) => new("Grain")
    {
        Place.Middle(size, size),
        new Icon
        {
            Colour = Looks.Colour("wood/600").WithAlpha(0.1f), Shape = new(Lines(distance / size, 1.6f / size)),
            TakesHits = false,
        },
    };

    /// <summary>Neighbours bend alike, so that they never cross.</summary>
    private static string Lines(float distance, float thickness)
    {
        const float whole = IconShape.Units;
        StringBuilder lines = new();
        for (var i = 0; i * distance < 1; i++)
        {
            var (y, bow) = (i * distance * whole, 1.2f * distance * whole * MathF.Sin(i * 0.7f));
            var width = thickness * whole * (1 + 0.5f * (i % 3));
            lines.Append(CultureInfo.InvariantCulture,
                $"M0 {y}C{whole / 3} {y + bow} {whole / 2} {y - bow} {whole} {y}V{y + width}" +
                $"C{whole / 2} {y - bow + width} {whole / 3} {y + bow + width} 0 {y + width}Z");
        }

        return lines.ToString();
    }
}
