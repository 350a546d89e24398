using Modules.Geo;
using Orvo.UI.Visual;

namespace Tirro.Shell;

/// <summary>The page of the onboarding that asks for the consent to news by e-mail.</summary>
public sealed class TirroMarketingEmailOptIn : Component
{
    public IReadOnlyList<string> PretickLocales { get; set; } = [];

    public ToggleButton? OptInToggle { get; set; }

    /// <summary>After an account was made.</summary>
    public SceneEvent OnShowResultPage { get; } = new();

    public SceneEvent OnToNextPage { get; } = new();

    public bool SignUpStarted { get; set; }

    public void MarketingOptInToggle() => StoreAndGoOn().LogErrors();

    protected override void WakeStep()
    {
        Log.Message($"[debug] [optin] TirroMarketingEmailOptIn, Geo.LastResolvedCountry = {Geo.LastResolvedCountry}");
        // Only a suggestion: what the learner has chosen stays.
        OptInToggle?.GetInitialState = null;
        OptInToggle?.SetStateWithoutInvoke(EmailConsent.IsPreticked(PretickLocales), animated: false);
    }

    private async Task StoreAndGoOn()
    {
        await EmailConsent.Store(OptInToggle is { State: true }, "Onboarding");
        (SignUpStarted ? OnShowResultPage : OnToNextPage).Raise();
    }
}
