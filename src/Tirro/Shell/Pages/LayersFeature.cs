using Orvo.Templating;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>The layers above all pages: popups, sheets and toasts.</summary>
internal static class LayersFeature
{
    public static Feature Entry { get; } = new()
    {
        AddServices = static () =>
        {
            LayoutManager.Initialize();
            PopupManager.Initialize();
            TemplateHelper.Initialize();
            PopupManagerHelper.Initialize();
        },
        Lasting = [PopupLayer.Build, OverlayLayer.Build, ToastLayer.Build],
        // XML templates can use these in addition to the framework's own controls.
        NameComponents = static () =>
        {
            ComponentNames.Add<FocusRing>();
            ComponentNames.Add<HoverShade>();
        },
    };
}
