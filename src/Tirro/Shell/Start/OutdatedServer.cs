using Backend;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Tells whoever goes on without the server that it is too old, or that this program is.</summary>
internal static class OutdatedServer
{
    public static void Tell() => ServiceManager.Get<Cloud>().Then(static cloud =>
        cloud.Outdated.PromiseOnMainThread().Then(static which => ModalPopup.Show(
            PopupFrame.Medal("warning"), "Your progress waits here",
            $"{which} What you do stays on this computer until then.", "Play on")));
}
