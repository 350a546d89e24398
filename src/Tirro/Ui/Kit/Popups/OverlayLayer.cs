/*
 * Builds the layer that holds a SheetManager and an OverlayManager on one canvas. The
 * OverlayManager gets BuildMessage as its template and the container as the place for display.
 * Each message is a popup card whose label, buttons and animator are handed to an Overlay
 * component.
 */
namespace Tirro.UI;

/// <summary>The layer for sheets and for messages above everything else.</summary>
internal static class OverlayLayer
{
    /// <summary>The order of the canvas: above popups, below toasts.</summary>
    private const int Order = 15;

    public static SceneObject Build()
    {
        SceneObject container = new("Container") { RectNode.Fill() };
        return new("Overlays")
        {
            new Canvas { Order = Order }, new SheetManager(),
            new OverlayManager { OverlayTemplate = BuildMessage, OverlayDisplayContainer = container }, container,
        };
    }

    private static SceneObject BuildMessage()
    {
        var body = Parts.Label("", "Body 1", "text-primary", HorizontalAlignment.Center);
        var confirm = Buttons.Primary("", static () => { });
        var close = Buttons.Tertiary("Close", static () => { });
        var message = PopupFrame.Build("Overlay", null, new SceneObject("Body") { body }, confirm, close);
        message.Add(new Overlay
        {
            BodyTextField = body, ConfirmButton = confirm.Require<Button>(), CloseButton = close.Require<Button>(),
            ConfirmText = confirm.GetBelow<TextLabel>(withInactive: true)
                ?? throw new InvalidOperationException("The button has no title."),
            Animator = message.Require<SimpleAnimator>(),
        });
        // PopupFrame.Build returns an inactive object, so without this line the template would
        // yield an inactive message.
        message.Active = true;
        return message;
    }
}
