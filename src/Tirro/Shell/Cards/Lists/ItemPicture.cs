namespace Tirro.Shell;

/// <summary>Adds pictures to cards that show a drawing until the picture is loaded.</summary>
internal static class ItemPicture
{
    /// <summary>Covers a drawn tile with the picture that the item names, once it is loaded.</summary>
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
