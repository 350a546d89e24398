using Modules.Init;
using Orvo.UI;
using Orvo.Usage;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Shell;

/// The parts of the main scene that nobody sees: the controller, and who tells it what has happened.
internal static class LogicScene
{
    private const float VeilFade = 0.3f;

    /// The pages are not drawn while something covers them all.
    public static SceneObject Build(Configuration configuration, params IReadOnlyList<SceneObject> pages)
    {
        TirroLogic logic = new()
        {
            Configuration = configuration,
            WorkflowEffects = new() { AssetProvider = configuration.Content.TemplatesAssets },
            TemplateUrlSettings = [new(TirroLogic.TemplateUrlType.Onboarding, "t3_template_onboarding_rc")],
            HideDuringOnboarding = pages,
            DisableVeilOnOnboarding = { () => TirroPopupVeilHelper.Instance?.SetVeilAlpha(0, VeilFade) },
        };
        logic.LaunchDecided.Then(static () => TirroPopupVeilHelper.Instance?.SetVeilAlpha(1, VeilFade));
        UsageManager usage = new();
        // Whoever is new here has an account already, made a moment ago: only the launch itself tells.
        usage.Launched.Add(type =>
            logic.OnLaunch(type == LaunchType.Install ? LaunchType.DebugAlwaysOnboarding : type));
        // What a new learner answers decides which page comes first.
        logic.LaunchDecided.Then(logic.StartAsync);
        logic.AppReadyPromise.WhenSettled(() => logic.AppReady |= !logic.ShouldBlockLaunch);
        logic.AppReadyPromise.WhenSettled(DamagedProgress.Tell);
        Notice unreadable = new("Your progress can't be read right now",
            "Tirro keeps trying. Nothing is lost, and nothing is written over it.",
            "Try again", () => logic.Sync.TryAgain());
        logic.ProfileUnavailable.Add(unreadable.Show);
        logic.ProfileLoaded.Add(unreadable.Hide);
        Notice elsewhere = new("You play on another device now",
            "Tirro keeps your progress on one device at a time.", "Play here instead", TakeOver);
        logic.LoginOnAnotherDevice.Add(elsewhere.Show);
        logic.LoginOnThisDevice.Add(elsewhere.Hide);
        return new("Logic")
        {
            new SceneObject("Controller") { new TirroModelOwner(), logic },
            new SceneObject("Usage") { usage },
        };
    }

    private static void TakeOver() => ServiceManager.Get<IExclusiveSession>().Then(static session => session.Renew());

    /// A message that stands for as long as it is true, and only once however often it is told.
    private sealed class Notice(string title, string words, string button, Action chosen)
    {
        private Promise<ModalResult>? _answer;

        public void Show()
        {
            if (_answer is { IsPending: true })
                return;
            _answer = MessagePopup.Show(title, words, button);
            _answer.Then(answer =>
            {
                if (answer.index == 0)
                    chosen();
            });
        }

        public void Hide() => _answer?.TryResolve(new(-1, null));
    }
}
