namespace Tirro.Shell;

/// <summary>Adds pictures to cards that show a drawing until the picture is loaded.</summary>
internal static class ItemPicture
{
    /// <summary>Covers a drawn tile with the item's picture once it is loaded, if it has one.</summary>
    public static SceneObject WithPicture(
        this SceneObject tile, string? picture, IContentRenderingContext context, ContentItemRenderer card)
    {
        if (picture is null)
            return tile;
        TileImage image = new() { IsHitTestVisible = false };
        card.FetchImage(image, context.Assets.Sprite(picture));
        tile.Add(new SceneObject("Image") { RectNode.Fill(), image });
        return tile;
    }
}
