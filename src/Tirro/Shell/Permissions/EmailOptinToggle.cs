using Modules.CloudWorkflows;
using Modules.Init;
using Orvo.Remoting.Analytics;
using Orvo.UI.Visual;

namespace Tirro.Shell;

/// <summary>The switch for news by e-mail. It shows the stored consent, unless countries are given in which it starts
/// switched on.</summary>
public sealed class EmailOptinToggle : LifecycleBehaviour
{
    public IReadOnlyList<string> PretickLocales { get; set; } = [];

    public ToggleButton? OptInToggle { get; set; }

    public TextLabel? ToggleText { get; set; }

    /// <summary>The URL reported to analytics.</summary>
    public string AnalyticsUrl { get; set; } = "";

    public string OnText { get; set; } = "";

    public string OffText { get; set; } = "";

    /// <summary>Reports whether the learner wants news by e-mail.</summary>
    public sealed class EmailPermissionEvent : ITypedEvent
    {
        public bool Value;
        public string Url = "";
    }

    public void SetToggle(bool hasOptin)
    {
        OptInToggle?.SetStateWithoutInvoke(hasOptin, animated: false);
        ToggleText?.Text = hasOptin ? OnText : OffText;
    }

    /// <summary>Stores the learner's choice. Called when they have used the switch.</summary>
    public void MarketingOptInToggle()
    {
        if (OptInToggle is not { State: var isOn })
            return;
        ToggleText?.Text = isOn ? OnText : OffText;
        EmailConsent.Store(isOn, AnalyticsUrl).LogErrors();
    }

    protected override void StartStep()
    {
        if (PretickLocales.Count > 0)
        {
            OptInToggle?.SetState(EmailConsent.IsPreticked(PretickLocales), animated: false);
        }
        else
        {
            ServiceManager.Get<IMutableObservable<UserAttributes>>().Then(attributes =>
                SubscribeUntilDestroy(attributes, current => SetToggle(!string.IsNullOrEmpty(current.email))));
        }
    }
}
