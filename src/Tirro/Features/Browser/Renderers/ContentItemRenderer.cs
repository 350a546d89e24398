namespace Tirro.Browser;

/// The cards for one type of items. Those whose extent along the list is known are only made when they come into view.
public readonly record struct ContentItemTemplate(
    string Id, Template<ContentItemRenderer> Template, float StaticHeight = 0, bool IsColumnItem = false);

/// A card, which draws one item of a content page. It may get another item at any time, and then draws all of itself.
public abstract class ContentItemRenderer : LifecycleBehaviour
{
    /// One without a height of its own gets one by its content or by its item.
    public abstract void Render(JsonNode item, IContentRenderingContext context);
}
