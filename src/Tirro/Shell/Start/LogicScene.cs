using Modules.Init;
using Orvo.Usage;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Shell;

/// The parts of the main scene that nobody sees: the controller, and who tells it what has happened.
public static class LogicScene
{
    public static SceneObject Build(Configuration configuration)
    {
        TirroLogic logic = new()
        {
            Configuration = configuration, WorkflowEffects = new() { AssetProvider = configuration.Content.TemplatesAssets },
            TemplateUrlSettings = [new(TirroLogic.TemplateUrlType.Onboarding, "t3_template_onboarding_rc")],
        };
        UsageManager usage = new();
        // Whoever is new here has an account already, made a moment ago: only the launch itself tells.
        usage.Launched.Add(type => logic.OnLaunch(type == LaunchType.Install ? LaunchType.DebugAlwaysOnboarding : type));
        logic.ProfileUnavailable.Add(new Notice("Your progress can't be read right now",
            "Tirro keeps trying. Nothing is lost, and nothing is written over it.", "Try again", () => logic.Sync.TryAgain()).Show);
        logic.LoginOnAnotherDevice.Add(new Notice("You play on another device now",
            "Tirro keeps your progress on one device at a time.", "Play here instead", TakeOver).Show);
        return new("Logic")
        {
            new SceneObject("Controller") { new TirroModelOwner(), logic, new Start(logic) },
            new SceneObject("Links") { new TirroDynamicLinkHandler() }, new SceneObject("Funnel") { new Funnel5Experiment() },
            new SceneObject("Usage") { usage }, KillSwitchScene.Build(logic),
        };
    }

    private static void TakeOver() => ServiceManager.Get<IExclusiveSession>().Then(static session => session.Renew());

    /// One popup at a time, however often the same thing happens.
    private sealed class Notice(string title, string words, string button, Action chosen)
    {
        private bool _isShown;

        public void Show()
        {
            if (_isShown)
                return;
            _isShown = true;
            MessagePopup.Show(title, words, button).Then(answer =>
            {
                _isShown = false;
                if (answer.index == 0)
                    chosen();
            });
        }
    }

    private sealed class Start(TirroLogic logic) : Behaviour
    {
        protected override void StartStep() => logic.StartAsync();
    }
}
