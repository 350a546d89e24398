/*
 * Build puts one image into the card's object, and each Render loads the item's picture into that
 * same image.
 */
namespace Tirro.Shell;

[GenerateJson]
internal sealed partial record PictureItem(string Image = "");

/// <summary>A card that shows only its item's picture.</summary>
public sealed class PageBackground : ContentItemRenderer
{
    private readonly TileImage _image = new() { IsHitTestVisible = false };

    private PageBackground() { }

    public static SceneObject Build()
    {
        PageBackground card = new();
        return new("Picture") { new Group(), card, card._image };
    }

    /// <summary>
    /// Calls may overlap, since FetchImage drops a picture that arrives after a later call has
    /// asked for another.
    /// </summary>
    public override void Render(JsonNode json, IContentRenderingContext context) =>
        FetchImage(_image, context.Assets.Sprite(new PictureItem(json).Image));
}
