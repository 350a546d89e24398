using Tirro.UI;

namespace Tirro.Learning;

/// The picture on a card of the path: an icon before rings that spread from the corner.
internal static class PathTile
{
    public static SceneObject Build(RectNode place, string icon, string ground, string colour, string rings)
    {
        var size = place.SizeDelta.X;
        SceneObject tile = new("Picture")
        {
            place, new RoundedImage { Radius = 14, Colour = Looks.Colour(ground) }, new Mask { Radius = 14 },
        };
        foreach (var ring in Parts.Arcs(size, size, size / 2, 1))
        {
            ring.Get<Ring>()?.Colour = Looks.Colour(rings).WithAlpha(0.3f);
            tile.Add(ring);
        }

        return tile.With(Parts.Icon(icon, Place.Middle(size / 2, size / 2), colour));
    }

    public static SceneObject Locked(RectNode place, string icon) =>
        Build(place, icon, "grey/100", "grey/600", "grey/400");
}
