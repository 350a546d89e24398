/*
 * Composes a rounded, masked tile from colour names, with rings and a centred icon scaled to its
 * width. The locked variant goes through the same build with fixed greys.
 */
using Tirro.Browser;
using Tirro.UI;

namespace Tirro.Learning;

/// <summary>Builds the picture of a card: an icon in front of rings.</summary>
internal static class PathCardPicture
{
    public static SceneObject Build(RectNode place, string icon, string ground, string colour, string rings)
    {
        // Only the width is read, so a place 56 wide gets an icon of 28 by 28.
        var size = place.SizeDelta.X;
        return new("Picture")
        {
            place, new RoundedImage { Radius = 14, Colour = Theme.Colour(ground) }, new Mask { Radius = 14 },
            CardSwishSetter.Build(size, Theme.Colour(rings)),
            Parts.Icon(icon, Anchored.Middle(size / 2, size / 2), colour),
        };
    }

    public static SceneObject Locked(RectNode place, string icon) =>
        Build(place, icon, "grey/100", "grey/600", "grey/400");
}
