using Backend;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Tirro.Learning;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Tells whoever goes on without the server that it is too old, or that this program is. Somebody who plays
/// learns it afterwards: it may be updated at any moment.</summary>
internal static class OutdatedServer
{
    public static void ShowWhenKnown() => ShowAsync().LogErrors();

    private static async Task ShowAsync()
    {
        var cloud = await ServiceManager.Get<Cloud>();
        var which = await cloud.Outdated.PromiseOnMainThread();
        await NoticeQueue.BreakBegun;
        await ModalPopup.Show(
            PopupFrame.Medal("warning"), "Your progress waits here",
            $"{which} What you do stays on this computer until then.", "Play on");
    }
}
