/*
 * Shows a shop card with an icon, a title, a line of text and, if the item has a link, a button.
 * Build and BuildPrimary differ only in the style of that button. They create an empty frame, and
 * Render fills its Body from the JSON. A press goes through the private OpenLink, which refuses
 * some addresses before it passes the rest on.
 */
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Shopify;

[GenerateJson("shop_button", "shop_buy")]
internal sealed partial record ShopButtonItem(
    string Title = "", string Body = "", [JsonName("linkText")] string LinkText = "", string Link = "") : CardItem;

/// <summary>A text with a button that opens a page of the application or of the store.</summary>
public sealed class ShopButtonRenderer : ContentItemRenderer
{
    public const float Height = 88;

    private const float ButtonWidth = 130;

    private readonly bool _isPrimary;

    private ShopButtonRenderer(bool isPrimary) => _isPrimary = isPrimary;

    public static SceneObject Build() => Build(false);

    /// <summary>Builds the card with a primary button.</summary>
    public static SceneObject BuildPrimary() => Build(true);

    /// <summary>Shows the text. Without a link there is no button.</summary>
    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        ShopButtonItem item = new(json);
        var hasButton = item.Link.Length > 0;
        // Keeps the text clear of the button: 130 wide and 12 from the edge, it ends at 142, so an
        // inset of 154 leaves a gap of 12.
        var right = hasButton ? ButtonWidth + 24 : 16;
        // Replacing the children also removes the button of an earlier render, so the new one has
        // to be added afterwards. Of the height of 88, the title gets 88 - 20 - 44 = 24 and the
        // body 88 - 46 - 20 = 22.
        Body.ReplaceChildren(
            new SceneObject("Sign")
            {
                Anchored.Left(16, 48, 48), new RoundedImage { Radius = 14, Colour = Theme.Colour("coral/100") },
                Parts.Icon("bag", Anchored.Middle(24, 24), "coral/600"),
            },
            Parts.Line(item.Title, "Title 2", Anchored.Inside(76, 20, right, 44)),
            Parts.Line(item.Body, "Caption 1", Anchored.Inside(76, 46, right, 20)));
        if (!hasButton)
            return;
        var rect = Anchored.Right(12, ButtonWidth, Buttons.CardHeight);
        Body.Add(_isPrimary
            ? Buttons.Primary(item.LinkText, () => OpenLink(item.Link), rect)
            : Buttons.Secondary(item.LinkText, () => OpenLink(item.Link), rect));
    }

    private static SceneObject Build(bool isPrimary)
    {
        ShopButtonRenderer card = new(isPrimary);
        return new("Shop button")
        {
            Anchored.Top(Height), new Group(), card,
            new SceneObject("Card")
            {
                RectNode.Fill(), new MaxFormWidth { Margin = 0 },
                new RoundedImage { Radius = Cards.Radius, Shadow = Theme.Elevation("1") }, card.Body,
            },
        };
    }

    /// <summary>Opens a link, unless it is an external one without HTTPS.</summary>
    private void OpenLink(string link)
    {
        // Refuses each absolute address whose scheme isn't https, be it http or a custom one. Text
        // that doesn't parse as an absolute address, such as "lessons/1", passes.
        if (Uri.TryCreate(link, UriKind.Absolute, out var uri) && uri.Scheme != Uri.UriSchemeHttps)
        {
            Log.Warning($"[Shop] {link} is not opened, since it doesn't use HTTPS.");
            ErrorToasts.Show("The shop's page isn't secure, so we don't open it.");
        }
        else
        {
            // The named argument selects another OpenLink, so this is no recursion.
            this.OpenLink(link, isExternal: true);
        }
    }
}
