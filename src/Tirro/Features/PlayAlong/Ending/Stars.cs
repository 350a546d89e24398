/*
 * Draws a rating as a row of star icons, filled from the left up to the given count.
 */
using Tirro.UI;

namespace Tirro.PlayAlong;

/// What the learner gives to their own playing, out of three.
internal static class Stars
{
    public const int Most = 3;

    public static SceneObject Row(RectNode place, int count, float size, float spacing)
    {
        SceneObject row = new("Stars")
        {
            place, new HorizontalGroup { Spacing = spacing, Alignment = new(0.5f, 0.5f) },
        };
        // A count of 2 fills icons 0 and 1 and leaves the third grey; 0 fills none.
        for (var i = 0; i < Most; i++)
            row.Add(Parts.Icon(i < count ? "star-filled" : "star", Place.Middle(size, size),
                i < count ? "yellow/300" : "grey/400").With(new LayoutElement { Preferred = new(size) }));
        return row;
    }
}
