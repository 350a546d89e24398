using Tirro.Browser;
using Tirro.UI;

namespace Tirro.Learning;

/// <summary>The picture on a card of the path: an icon before rings that spread from the corner.</summary>
internal static class PathTile
{
    public static SceneObject Build(RectNode place, string icon, string ground, string colour, string rings)
    {
        var size = place.SizeDelta.X;
        return new("Picture")
        {
            place, new RoundedImage { Radius = 14, Colour = Looks.Colour(ground) }, new Mask { Radius = 14 },
            CardSwishSetter.Build(size, Looks.Colour(rings)),
            Parts.Icon(icon, Place.Middle(size / 2, size / 2), colour),
        };
    }

    public static SceneObject Locked(RectNode place, string icon) =>
        Build(place, icon, "grey/100", "grey/600", "grey/400");

    /// <summary>The picture that an item names covers the drawn one, once it has come.</summary>
    public static SceneObject WithPicture(
        this SceneObject tile, JsonNode item, IContentRenderingContext context, ContentItemRenderer card)
    {
        if (!item.Has("image"))
            return tile;
        TileImage image = new() { TakesHits = false };
        card.FetchImage(image, context.Assets.Sprite(item["image"].AsText));
        return tile.With(new SceneObject("Image") { RectNode.Fill(), image });
    }
}
