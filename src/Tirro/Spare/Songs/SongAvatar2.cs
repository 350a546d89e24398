/*
 * Arrange turns chord counts and a seed into a direction and an ordered list of bands, and Build
 * lays these out as stripes with the icon on top. The band sizes add up to 1, apart from rounding,
 * so the stripes fill the picture through their anchors alone.
 */
using Tirro.UI;

namespace Tirro.Browser;

/// <summary>A song as stripes in the colours of its chords, the wider the more often a chord is played. The same seed
/// always gives the same picture.</summary>
internal static class SongAvatar2
{
    /// <summary>The size is a share of the whole.</summary>
    public readonly record struct ColorBand(string Chord, float Size);

    public static SceneObject Build(RectNode place, string icon, IReadOnlyDictionary<string, int> chords, int seed)
    {
        var (isUpright, bands) = Arrange(chords, seed);
        SceneObject picture = new("Stripes")
        {
            place, new LayoutElement { Preferred = place.SizeDelta }, new Mask { Radius = 12 },
        };
        var at = 0f;
        foreach (var band in bands)
        {
            // The tuple is evaluated from left to right: sizes 0.5 and 0.25 give stripes from 0 to
            // 0.5 and from 0.5 to 0.75.
            var (from, to) = (at, at += band.Size);
            RectNode stripe = new()
            {
                AnchorMin = isUpright ? new(from, 0) : new(0, from), AnchorMax = isUpright ? new(to, 1) : new(1, to),
                SizeDelta = Vector2.Zero,
            };
            picture.Add(new SceneObject(band.Chord)
            {
                stripe, new RoundedImage { Colour = Looks.ChordColour(band.Chord) },
            });
        }

        var size = Math.Min(place.SizeDelta.X, place.SizeDelta.Y) / 2;
        return picture.With(Parts.Icon(icon, Place.Middle(size, size), "text-primary"));
    }

    internal static (bool IsUpright, IReadOnlyList<ColorBand> Bands) Arrange(
        IReadOnlyDictionary<string, int> chords, int seed)
    {
        // The direction is drawn first, then one number per chord in the dictionary's order.
        // Another order of draws would change the pictures.
        Random random = new(seed);
        var isUpright = random.Next(2) == 0;
        // Roots soften the contrast: counts of 9 and 1 give shares of 0.75 and 0.25.
        var sum = chords.Values.Sum(static count => MathF.Sqrt(count));
        return (isUpright,
        [
            .. chords
                .Select(chord =>
                    (Band: new ColorBand(chord.Key, MathF.Sqrt(chord.Value) / sum), At: random.NextSingle()))
                .OrderBy(static band => band.At).Select(static band => band.Band),
        ]);
    }
}
