using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Ostra.Cloud.Firebase;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Tells the learner that their progress can't be read or saved, or that they play on another
/// device.</summary>
internal static class ProgressNotices
{
    /// <summary>The seconds after which the learner is told that loading their progress takes longer than
    /// usual.</summary>
    private const int SlowLoadSeconds = 5;

    public static void Attach(TirroLogic logic)
    {
        Notice unreadable = new("Your progress can't be read right now",
            "Tirro keeps trying. Nothing is lost, and nothing is written over it.",
            "Try again", () => logic.Sync.TryAgain());
        logic.ProfileUnavailable.Add(unreadable.Show);
        logic.ProfileLoaded.Add(unreadable.Hide);
        logic.LoginOnAnotherDevice.Add(unreadable.Hide);

        // Also shown to a learner whose computer was asleep while they played on the other one.
        Notice elsewhere = new("You have played on another device since",
            "Tirro keeps your progress on one device at a time.", "Go on here", TakeOver);
        logic.LoginOnAnotherDevice.Add(elsewhere.Show);
        logic.LoginOnThisDevice.Add(elsewhere.Hide);

        var writes = Stage.GetState<ProfileWriter>();
        Notice unsaved = new("Your progress can't be saved right now",
            "Is the disk full? Tirro remembers what you do and keeps trying. Please make room before you close it.",
            "Try again", writes.RetryNow, "Play on");
        writes.Failed += unsaved.Show;
        writes.Recovered += unsaved.Hide;
    }

    /// <summary>Waits until the progress of a learner who has just logged in is loaded, or the learner doesn't want to
    /// wait. Pages would show them as new until then.</summary>
    public static async Task WaitForProfile()
    {
        if (TirroLogic.Instance is not { Sync.IsLoaded: false } logic)
            return;
        Promise finished = new();
        Notice slowNotice = new("Still getting your progress",
            "It's safe. Without a network, or on a slow one, it takes longer. What you do until then may not be kept.",
            "Play on", StopWaiting);
        logic.ProfileLoaded.AddListener(StopWaiting);
        await Promise.Race(
            finished.Timeout(SlowLoadSeconds), OnboardingLauncher.WaitForAccountPageLeft().PromiseOnMainThread());
        if (finished.IsPending)
            slowNotice.Show();
        await finished;
        logic.ProfileLoaded.RemoveListener(StopWaiting);
        slowNotice.Hide();

        void StopWaiting() => finished.TryResolve();
    }

    private static void TakeOver() => ServiceManager.Get<IExclusiveSession>().Then(static session => session.Renew());

    /// <summary>A popup that is shown for as long as its message is true, and only once at a time. If it has a second
    /// button, it can be put off until the message becomes true again. If not, it can't be closed by a tap beside it,
    /// since nothing that the learner does is saved.</summary>
    private sealed class Notice(string title, string text, string button, Action onChosen, string? laterButton = null)
    {
        private Promise<ModalResult>? _answer;
        private bool _isTrue;
        private bool _isPostponed;

        public void Show()
        {
            _isTrue = true;
            if (_isPostponed || _answer is { IsPending: true } || TirroLogic.Instance is not { IsRunning: true })
                return;
            _answer = ModalPopup.Show(
                PopupFrame.Medal("warning"), title, text, laterButton is null ? [button] : [button, laterButton]);
            _answer.Then(answer =>
            {
                if (answer.index == 0)
                    onChosen();
                else if (laterButton is not null)
                    _isPostponed = true;
                else if (_isTrue)
                    Show();
            });
        }

        public void Hide()
        {
            _isTrue = false;
            _answer?.TryResolve(new(-1, null));
            _isPostponed = false;
        }
    }
}
