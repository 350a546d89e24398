using Backend;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Tells the learner that the server or this program is too old for the other. The server may be updated at
/// any moment, so the message waits until the learner is in no activity.</summary>
internal static class OutdatedServerNotice
{
    public static void ShowWhenKnown() => ShowAsync().LogErrors();

    private static async Task ShowAsync()
    {
        var cloud = await ServiceManager.Get<Cloud>();
        var explanation = await cloud.Outdated.PromiseOnMainThread();
        await NoticeQueue.BreakStarted;
        await ModalPopup.Show(
            PopupFrame.Medal("warning"), "Your progress waits here",
            $"{explanation} What you do stays on this computer until then.", "Play on");
    }
}
