/*
 * Builds the scenes that the frame figures draw. Build makes one root with 1200 children, whose
 * looks come from Look by their number, and Move shifts each child once a frame. Card is separate:
 * it makes a small tree whose creation itself is timed.
 */
using static Gallery.Parts;

namespace Frames;

/// Many plain things that all move.
internal static class Crowd
{
    public static SceneObject Build()
    {
        // A fixed seed, so that each call builds the same crowd and figures can be compared.
        Random random = new(1);
        SceneObject crowd = new("Crowd") { new Canvas { Reference = new(412, 892) }, new RoundedImage() };
        for (var i = 0; i < 1200; i++)
            crowd.Add(new SceneObject($"{i}")
            {
                At(random.Next(370), random.Next(850), 24 + random.Next(40), 24), Look(i, random),
            });
        return crowd;
    }

    public static void Move(Stage stage)
    {
        var crowd = stage.Scenes.Active.Roots[0].Children;
        for (var i = 0; i < crowd.Count; i++)
        {
            // Each step has length 1 and turns by 0.05 radians, so a child circles with a radius
            // of about 20 and is back after some 126 frames. Its index shifts the phase.
            var (sin, cos) = MathF.SinCos(stage.Clock.Frame * 0.05f + i);
            crowd[i].Rect.Position += new Vector2(cos, sin);
        }
    }

    public static SceneObject Card()
    {
        // The card and its 29 parts make the 30 objects that the benchmark's line speaks of.
        SceneObject card = new("Card") { At(0, 0, 372, 96), new RoundedImage { Radius = 20 } };
        for (var i = 0; i < 29; i++)
            card.Add(new SceneObject("Part") { At(i * 10, 10, 30, 30), new RoundedImage { Radius = 8 } });
        return card;
    }

    private static Graphic Look(int place, Random random)
    {
        // Drawn even for places that don't use it, so that every child takes equally many random
        // numbers.
        var colour = Colour.FromHsv(random.NextSingle(), 0.6f, 0.9f);
        // The first match counts, so the limits must rise: 920 gets a gradient. Of 1200 places,
        // 900 are plain, 50 have gradients, 50 shadows and 200 text.
        return place switch
        {
            < 900 => new RoundedImage { Colour = colour, Radius = 8 },
            < 950 => new RoundedImage { Gradient = new(colour, Colour.White), Radius = 8 },
            < 1000 => new RoundedImage { Shadow = Looks.Elevation("1"), Radius = 8 },
            _ => new TextLabel { Text = $"Text {place}", Style = new(14) },
        };
    }
}
