/*
 * Assembles the object tree that popups are shown in: a canvas with a PopupManager, a veil that
 * fills the window, a container and a loading sign that starts inactive. The manager and
 * TirroPopupVeilHelper act on the tree through references, so each part is created first, then
 * handed over and also placed in the tree.
 */
using Orvo.Templating;
using Orvo.UI;
using Tirro.Shell;

namespace Tirro.UI;

/// Where popups are shown, above everything else.
public static class PopupLayer
{
    private const int Order = 10;

    public static SceneObject Build()
    {
        RectNode container = RectNode.Fill();
        GestureBlocker blocker = new();
        Group veil = new();
        SwingingStrings loading = new();
        return new SceneObject("Popups")
        {
            new Canvas { Order = Order },
            new PopupManager
            {
                Container = container, GestureBlocker = blocker,
                ShowSpinner = { loading.Show }, HideSpinner = { loading.Hide },
            },
            new TemplateHelper(),
            new PopupManagerHelper { Frames = [new("Default", PopupFrame.Build)] },
            new TirroPopupVeilHelper { VeilBg = veil },
            new SceneObject("Veil")
            {
                RectNode.Fill(), veil, new RoundedImage { Colour = Looks.Colour("surface-veil") }, blocker,
            },
            new SceneObject("Container") { container },
            new SceneObject("Loading", active: false) { Place.Middle(92, 92), loading },
        };
    }
}
