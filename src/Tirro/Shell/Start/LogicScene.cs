using Modules.Init;
using Orvo.Usage;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Builds the invisible parts of the main scene, and connects their events.</summary>
internal static class LogicScene
{
    private const float VeilFadeSeconds = 0.3f;

    /// <param name="pages">The objects that are hidden during the onboarding.</param>
    public static SceneObject Build(Configuration configuration, params IReadOnlyList<SceneObject> pages)
    {
        TirroLogic logic = new(new()
        {
            OnboardingTemplateUrl = "onboarding.xml",
            TemplateUrlSettings = [new(LaunchOptions.TemplateUrlType.Onboarding, "t3_template_onboarding_rc")],
        })
        {
            Configuration = configuration,
            WorkflowEffects = configuration.WorkflowEffects,
        };
        configuration.WorkflowEffects.AskInBreak =
            static ask => NoticeQueue.Ask(ask, static answer => answer.ButtonTitle is not null);
        var onboarding = logic.Onboarding;
        onboarding.HideDuringOnboarding = pages;
        onboarding.DisableVeilOnOnboarding.Add(
            static () => TirroPopupVeilHelper.Instance?.SetVeilAlpha(0, VeilFadeSeconds));
        onboarding.LaunchDecided.Then(static () => TirroPopupVeilHelper.Instance?.SetVeilAlpha(1, VeilFadeSeconds));
        UsageManager usage = new();
        // A new learner already has an anonymous account, so only the type of launch tells that they are new.
        usage.Launched.Add(type =>
            onboarding.OnLaunch(type == LaunchType.Install ? LaunchType.DebugAlwaysOnboarding : type));
        // A new learner's answers decide which page comes first.
        onboarding.LaunchDecided.Then(logic.StartAsync);
        logic.AppReadyPromise.WhenSettled(() => onboarding.WaitUntilAllowed().Then(() => logic.AppReady = true));
        logic.AppReadyPromise.WhenSettled(DamagedProgressNotice.Show);
        logic.AppReadyPromise.WhenSettled(OutdatedServerNotice.ShowWhenKnown);
        ProgressNotices.Attach(logic);
        return new("Logic")
        {
            new SceneObject("Controller") { new TirroModelOwner(), logic },
            new SceneObject("Usage") { usage },
            new SceneObject("Assets")
            {
                new AssetHelper
                {
                    Providers = (configuration.Content.ImageAssets, configuration.Content.ContentAssets),
                },
            },
        };
    }
}
