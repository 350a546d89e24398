namespace Tirro.Browser;

internal static class ItemPicture
{
    /// <summary>The picture that an item names covers the drawn one, once it has come.</summary>
    public static SceneObject WithPicture(
        this SceneObject tile, JsonNode item, IContentRenderingContext context, ContentItemRenderer card)
    {
        if (!item.Has("image"))
            return tile;
        TileImage image = new() { IsHitTestVisible = false };
        card.FetchImage(image, context.Assets.Sprite(item["image"].AsText));
        tile.Add(new SceneObject("Image") { RectNode.Fill(), image });
        return tile;
    }
}
