using Tirro.Shell;
using Tirro.UI;

namespace Tirro.DailyPractice;

/// <param name="External">Whether the link leads to a web page.</param>
[GenerateJson("link")]
internal sealed partial record LinkItem(string Content = "", string Link = "", bool External = false) : CardItem;

/// <summary>A line of text, which is a link if its JSON item contains one.</summary>
public sealed class LinkRenderer : ContentItemRenderer
{
    public const float Height = 32;

    private readonly TextLabel _linkText = Parts.Label(
        "", "Button 2", "text-tertiary", HorizontalAlignment.Right, VerticalAlignment.Middle);
    private readonly Button _linkButton;
    private string _link = "";

    /// <summary>Whether the link leads to a web page.</summary>
    private bool _isExternal;

    private LinkRenderer()
    {
        _linkText.Wrap = false;
        _linkButton = new() { Clicked = { () => this.OpenLink(_link, _isExternal) } };
    }

    /// <summary>The position of a wide title. If it is set, a link takes that position.</summary>
    public RectNode? WideTitleRect { get; set; }

    public static SceneObject Build() => BuildAt(Anchored.Top(Height));

    public static SceneObject BuildAt(RectNode rect)
    {
        LinkRenderer link = new();
        return new("Link")
        {
            rect, new Group(), link, new Touchable(), link._linkButton, new FocusRing { Radius = 8 },
            new SceneObject("Words") { RectNode.Fill(), link._linkText },
        };
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        LinkItem item = new(json);
        _link = item.Link;
        _isExternal = item.External;
        _linkText.Text = item.Content;
        _linkButton.Enabled = _link.Length > 0;
        _linkText.Colour = Theme.Colour(_link.Length > 0 ? "text-link" : "text-tertiary");
        if (_link.Length > 0)
            UpdateRectToWideTitle();
    }

    /// <summary>Moves the link to <see cref="WideTitleRect"/>, out of its parent's layout.</summary>
    public void UpdateRectToWideTitle()
    {
        if (WideTitleRect is not { } title)
            return;
        Object.Get<LayoutElement>()?.Ignored = true;
        Rect.AnchorMin = title.AnchorMin;
        Rect.AnchorMax = title.AnchorMax;
        Rect.Pivot = title.Pivot;
        Rect.Position = title.Position;
        Rect.SizeDelta = title.SizeDelta;
        Rect.Rotation = title.Rotation;
        Rect.Scale = title.Scale;
        _linkText.Align = HorizontalAlignment.Center;
    }
}
