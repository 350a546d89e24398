using Orvo.Templating;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>The layers above all pages: popups, sheets and toasts.</summary>
internal static class LayersFeature
{
    public static Feature Entry { get; } = new()
    {
        RegisterServices = static () =>
        {
            LayoutManager.Initialize();
            PopupManager.Initialize();
            TemplateHelper.Initialize();
            PopupManagerHelper.Initialize();
        },
        PersistentObjects = [PopupLayer.Build, OverlayLayer.Build, ToastLayer.Build],
        // XML templates can use these in addition to the framework's own controls.
        RegisterComponents = static () =>
        {
            ComponentNames.Add<FocusRing>();
            ComponentNames.Add<HoverShade>();
        },
    };
}
