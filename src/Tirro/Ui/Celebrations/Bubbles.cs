/*
 * Adds a temporary object to the given one, with bubbles spread evenly around its middle, and
 * plays a single sequence that moves, fades and finally destroys them.
 */
using Orvo.UI;
using Tirro.UI;

namespace Tirro.Learning;

/// <summary>Bubbles that spring out of the middle of something, and burst.</summary>
internal static class Bubbles
{
    private const int Count = 8;
    private const float Size = 12;
    private const float FlightTime = 0.25f;

    public static void Burst(SceneObject from, string colour, float scale = 1)
    {
        SceneObject bubbles = new("Bubbles") { Place.Middle(0, 0), new LayoutElement { Ignored = true } };
        bubbles.Rect.Scale = new(scale);
        Sequence burst = new(bubbles);
        for (var i = 0; i < Count; i++)
        {
            // Steps of 45 degrees: for i = 2, way is about (0, 52) and the bubble starts at a
            // third of it, (0, 17.3).
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / Count);
            // Every other one flies further.
            var way = new Vector2(cos, sin) * (i % 2 == 0 ? 52 : 38);
            var place = Place.Middle(Size, Size, way.X / 3, way.Y / 3);
            Group look = new();
            bubbles.Add(new SceneObject("Bubble")
            {
                place, look, new RoundedImage { Radius = Radii.Capsule, Colour = Looks.Colour(colour) },
            });
            // Fixed insert times let all bubbles fly together until 0.25 s, then fade until 0.5 s.
            burst.Insert(0, place.TweenPosition(way, FlightTime)).Join(place.TweenScale(0.25f, FlightTime))
                .Insert(FlightTime, look.TweenAlpha(0, FlightTime));
        }

        from.Add(bubbles);
        burst.Completed(bubbles.Destroy).Play();
    }
}
