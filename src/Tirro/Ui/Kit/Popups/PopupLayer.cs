/*
 * Assembles the layer for popups around one PopupManager, which gets the container, the gesture
 * blocker and handlers for the spinner and for failures. The background is darkened in two
 * independent ways: BackgroundVeil works on the shade as the Blocker object is enabled and
 * disabled, and TirroPopupVeilHelper fades the group on the same Veil object. Results of popups go
 * to analytics through Report.
 */
using Orvo.Remoting.Analytics;
using Orvo.Templating;

namespace Tirro.UI;

/// <summary>The layer for popups, above the pages.</summary>
internal static class PopupLayer
{
    /// <summary>The order of the canvas: above the pages and the main menu.</summary>
    private const int CanvasOrder = 10;

    public static SceneObject Build()
    {
        RectNode container = RectNode.Fill();
        GestureBlocker blocker = new();
        Group dimmer = new();
        // The shade takes no touches itself; the separate Blocker object has the Touchable for
        // that.
        RoundedImage shade = new() { Colour = Theme.Colour("surface-veil"), IsHitTestVisible = false };
        // The opacity of the theme's colour is the upper limit, so a change to that colour also
        // changes how dark the veil gets.
        BackgroundVeil veil = new() { Veil = shade, MaximumAlpha = shade.Colour.A };
        BusyIndicator loading = new();
        return new SceneObject("Popups")
        {
            new Canvas { Order = CanvasOrder },
            new PopupManager
            {
                Container = container, GestureBlocker = blocker,
                ShowSpinner = { loading.Show }, HideSpinner = { loading.Hide },
                OnFailed = { ErrorToasts.ShowUnavailablePopup },
            },
            new TemplateHelper(),
            new PopupManagerHelper
            {
                Frames = [new("Default", PopupFrame.Build)], OnDismiss = { Report },
                BuildMessage = static (title, body, answer, buttons) =>
                    ModalPopup.Build(PopupFrame.Medal("info"), title, body, answer, buttons),
            },
            new TirroPopupVeilHelper { VeilBg = dimmer },
            new SceneObject("Veil", active: false) { RectNode.Fill(), dimmer, shade, veil },
            new SceneObject("Blocker", active: false)
            {
                RectNode.Fill(), new Touchable(), blocker,
                new BackgroundVeilHelper { OnEnabled = { veil.PushVeil }, OnDisabled = { veil.PopVeil } },
            },
            new SceneObject("Container") { container },
            new SceneObject("Loading", active: false) { Anchored.Middle(92, 92), loading },
        };
    }

    private static void Report(string result, string popup) =>
        Analytics.Track(new ModalPopupResultEvent { PopupId = popup, Result = result });
}
