/*
 * Draws a line of text that can act as a link. At builds the object with its label and button
 * around one renderer, and Build places it at the top with the fixed height. Render then fills in
 * the item.
 */
using Tirro.Browser;
using Tirro.UI;

namespace Tirro.Learning;

/// Words that lead somewhere, or only say something where the item has no link.
public sealed class LinkRenderer : ContentItemRenderer
{
    public const float Height = 32;

    private readonly TextLabel _linkText = Parts.Label(
        "", "Button 2", "text-tertiary", HorizontalAlignment.Right, VerticalAlignment.Middle);
    private readonly Button _linkButton;
    private string _link = "";
    private bool _isExternal;

    private LinkRenderer()
    {
        _linkText.Wrap = false;
        // Reads the fields on each click, so a card that got another item follows the new link.
        _linkButton = new() { Clicked = { () => this.Follow(_link, _isExternal) } };
    }

    public static SceneObject Build() => At(Place.Top(Height));

    public static SceneObject At(RectNode place)
    {
        LinkRenderer link = new();
        return new("Link")
        {
            place, new Group(), link, new Touchable(), link._linkButton, new FocusRing { Radius = 8 },
            new SceneObject("Words") { RectNode.Fill(), link._linkText },
        };
    }

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        (_link, _isExternal, _linkText.Text) = (item["link"].AsText, item["external"].AsBool, item["content"].AsText);
        // Render sets these both ways, because the card may have shown an item of the other kind
        // before.
        _linkButton.Enabled = _link.Length > 0;
        _linkText.Colour = Looks.Colour(_link.Length > 0 ? "text-link" : "text-tertiary");
    }
}
