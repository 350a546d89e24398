using Modules.Geo;
using Orvo.UI.Visual;
using Tirro.Shell;

namespace Spare;

/// <summary>The onboarding page that asks for consent to marketing e-mails.</summary>
public sealed class TirroMarketingEmailOptIn : Component
{
    /// <summary>The countries in which the toggle is on at first.</summary>
    public IReadOnlyList<string> PretickLocales { get; set; } = [];

    public ToggleButton? OptInToggle { get; set; }

    /// <summary>Raised after an account was created.</summary>
    public SceneEvent OnShowResultPage { get; } = new();

    public SceneEvent OnToNextPage { get; } = new();

    /// <summary>Whether the learner has just created an account.</summary>
    public bool SignUpStarted { get; set; }

    /// <summary>Called by the page's button. Stores the choice, and goes on.</summary>
    public void MarketingOptInToggle() => StoreAndGoOn().LogErrors();

    protected override void WakeStep()
    {
        Log.Message($"[debug] [optin] TirroMarketingEmailOptIn, Geo.LastResolvedCountry = {Geo.LastResolvedCountry}");
        // Only a default, which mustn't replace the learner's choice.
        OptInToggle?.GetInitialState = null;
        OptInToggle?.SetStateWithoutInvoke(EmailConsent.IsPreticked(PretickLocales), animated: false);
    }

    private async Task StoreAndGoOn()
    {
        await EmailConsent.Store(OptInToggle is { State: true }, "Onboarding");
        (SignUpStarted ? OnShowResultPage : OnToNextPage).Raise();
    }
}
