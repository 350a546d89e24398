/*
 * Loads an item's picture into the Image that Build makes, through a LatestPicture, so a slow
 * picture from an earlier Render can't replace that of a later one.
 */
namespace Tirro.Browser;

/// A card that is nothing but its item's picture.
public sealed class PageBackground : ContentItemRenderer
{
    private readonly LatestPicture _picture;

    private PageBackground(Image image) => _picture = new(image);

    public static SceneObject Build()
    {
        Image image = new() { KeepsShape = true, TakesHits = false };
        return new("Picture") { UI.Place.Top(0), new Group(), new PageBackground(image), image };
    }

    public override void Render(JsonNode item, IContentRenderingContext context) =>
        _picture.Load(context.Assets, item["image"].AsText);
}
