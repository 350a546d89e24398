/*
 * Fills the place of an empty list with a picture, two texts and a button, all worded by the item.
 * Build makes the bare card, and each Render replaces its content, so a card can take another
 * item.
 */
using Tirro.UI;

namespace Tirro.Browser;

/// In place of songs, where there are none yet: how they come here, and where to find some.
public sealed class EmptyFavoriteCardRenderer : ContentItemRenderer
{
    /// <summary>
    /// The button is placed from the middle, the rest from the top: at 320, the button would move
    /// down by 10 and the texts would stay.
    /// </summary>
    public const float Height = 300;

    private EmptyFavoriteCardRenderer() { }

    public static SceneObject Build() =>
        new("Nothing yet") { Place.Top(Height), new Group(), new EmptyFavoriteCardRenderer() };

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        var link = item["link"].AsText;
        Object.Refill(
            new SceneObject("Picture")
            {
                new RectNode { Anchor = new(0.5f, 1), Position = new(0, -62), SizeDelta = new(84) },
                new RoundedImage { Radius = Radii.Capsule, Colour = Looks.Colour("coral/100") },
                Parts.Icon(item["icon"].AsText, Place.Middle(40, 40), "coral/500"),
            },
            Parts.Text(item["topic"].AsText, "Heading 3", Place.Top(26, 122), align: HorizontalAlignment.Center),
            Parts.Text(item["body"].AsText, "Body 1", Place.Top(52, 154, 20), align: HorizontalAlignment.Center),
            Buttons.Secondary(
                item["button"].AsText, () => RouterSingleton.PushUrl(link), Place.Middle(260, 48, 0, -96)));
    }
}
