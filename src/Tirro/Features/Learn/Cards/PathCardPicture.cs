/*
 * Draws a card's square picture in layers, from the rounded background through the rings to the
 * icon; locked cards get the same picture in greys.
 */
using Tirro.UI;

namespace Tirro.Learn;

/// <summary>Builds the square picture of a card: an icon in front of rings.</summary>
internal static class PathCardPicture
{
    public static SceneObject Build(RectNode rect, string icon, string background, string colour, string rings)
    {
        // The width serves for both directions, so the rect must be square: 52 gives an icon of
        // 26.
        var size = rect.SizeDelta.X;
        return new("Picture")
        {
            rect, new RoundedImage { Radius = 14, Colour = Theme.Colour(background) }, new Mask { Radius = 14 },
            CardSwishSetter.Build(size, Theme.Colour(rings)),
            Parts.Icon(icon, Anchored.Middle(size / 2, size / 2), colour),
        };
    }

    public static SceneObject BuildLocked(RectNode rect, string icon) =>
        Build(rect, icon, "grey/100", "grey/600", "grey/400");
}
