/*
 * Fills a canvas with 1200 small graphics and moves them all in every update step. One behaviour
 * on the parent does the moving, and its click handler switches Moves, which the other Build sets
 * at the start.
 */
using static Gallery.Parts;

namespace Gallery;

/// <summary>Many simple objects that all move, to test the frame rate. A click pauses them.</summary>
public static class CrowdScene
{
    public static SceneObject Build() => Build(moves: true);

    public static SceneObject Build(bool moves)
    {
        // The fixed seed gives the same places, widths and colours on each run, so frame rates can
        // be compared.
        Random random = new(1);
        SceneObject crowd = new("Crowd")
        {
            new Canvas { ReferenceSize = new(412, 892) }, new RoundedImage(), new SwayAnimation { Moves = moves },
        };
        for (var i = 0; i < 1200; i++)
        {
            crowd.Add(new SceneObject($"{i}")
            {
                At(random.Next(370), random.Next(850), 24 + random.Next(40), 24), Look(i, random),
            });
        }

        return crowd;
    }

    private static Graphic Look(int place, Random random)
    {
        // Drawn before the choice of graphic, even where it goes unused, so each object takes the
        // same number of random values.
        var colour = Colour.FromHsv(random.NextSingle(), 0.6f, 0.9f);
        return place switch
        {
            < 900 => new RoundedImage { Colour = colour, Radius = 8 },
            < 950 => new RoundedImage { Gradient = new(colour, Colour.White), Radius = 8 },
            < 1000 => new RoundedImage { Shadow = Theme.Elevation("1"), Radius = 8 },
            _ => new TextLabel { Text = $"Text {place}", Style = new(14) },
        };
    }

    private sealed class SwayAnimation : Behaviour, IPointerClick
    {
        public bool Moves { get; set; }

        public void PointerClick(PointerEvent pointer) => Moves = !Moves;

        protected override void UpdateStep()
        {
            if (!Moves)
                return;
            var crowd = Object.Children;
            for (var i = 0; i < crowd.Count; i++)
            {
                // The step is one unit long and its direction turns by 0.05 radians a frame, so an
                // object goes round a circle of radius 20 in about 126 frames. Adding i gives
                // neighbours different phases.
                var (sin, cos) = MathF.SinCos(Stage.Running.Clock.FrameCount * 0.05f + i);
                crowd[i].Rect.Position += new Vector2(cos, sin);
            }
        }
    }
}
