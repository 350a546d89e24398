using Orvo.Templating;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>What lies above the pages, whichever of them is open: popups, sheets and short messages.</summary>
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
        // Beside the framework's own controls.
        NameComponents = static () =>
        {
            ComponentNames.Add<FocusRing>();
            ComponentNames.Add<HoverShade>();
        },
    };
}
