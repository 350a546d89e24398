using Orvo.Remoting.Analytics;
using Orvo.UI.Visual;

namespace Tirro.Shell;

/// <summary>A question of the onboarding. What was answered goes to analytics and into the learner's profile.</summary>
public sealed class OnboardingStep : Behaviour
{
    private readonly List<string> _selectedValues = [];
    private OnboardingWithPermissions? _onboarding;
    private Routine? _completion;

    /// <summary>The question, as analytics and the profile know it.</summary>
    public string Key { get; set; } = "onboarding_step";

    public int MinimumSelectionAmount { get; set; }

    public bool MultiSelect { get; set; }

    public SimpleButton? ContinueButton { get; set; }

    public SceneEvent OnDone { get; } = new();

    public SceneEvent OnSkipped { get; } = new();

    /// <summary>True while too little is selected to go on.</summary>
    public SceneEvent<bool> OnAllowProceed { get; } = new();

    /// <summary>How long a single answer is seen before the next page.</summary>
    public float CompletionTransitionTime { get; set; } = 0.25f;

    public IReadOnlyList<SceneObject> OptionsToShuffle { get; set; } = [];

    public bool SetAnalyticsProperty { get; set; } = true;

    /// <summary>In the order in which they were chosen.</summary>
    public IReadOnlyList<string> SelectedValues => _selectedValues;

    /// <summary>One answer to a question.</summary>
    public sealed class OnboardingEvent : ITypedEvent
    {
        public string OnboardingStep = "";
        public string Selection = "";
        public string Template = "";
    }

    public void SelectValue(string value)
    {
        if (!MultiSelect)
        {
            foreach (var other in Object.GetAllBelow<OnboardingButton>())
            {
                if (other.IsSelected && other.TextValue != value)
                    other.DeSelect();
            }
        }

        if (!_selectedValues.Contains(value))
            _selectedValues.Add(value);
        UpdateSelection();
    }

    public void DeSelectValue(string value)
    {
        _selectedValues.Remove(value);
        UpdateSelection();
    }

    /// <summary>Tells what was answered, and goes on.</summary>
    public void SetOnboardingStepsComplete()
    {
        var template = _onboarding?.Id ?? "";
        foreach (var value in _selectedValues)
            Analytics.Track(new OnboardingEvent { OnboardingStep = Key, Selection = value, Template = template });
        if (SetAnalyticsProperty && _selectedValues.Count > 0)
            UserProps.SetUserProperty(Key, string.Join(',', _selectedValues));
        OnDone.Raise();
    }

    /// <summary>Whoever has answered before takes it back.</summary>
    public void Skip()
    {
        foreach (var answer in Object.GetAllBelow<OnboardingButton>())
        {
            if (answer.IsSelected)
                answer.DeSelect();
        }

        if (SetAnalyticsProperty && UserProps.TryGetUserProperty(Key, out _))
            UserProps.Observe(Key).Reset(null);
        OnSkipped.Raise();
    }

    protected override void WakeStep()
    {
        _onboarding = Object.GetAbove<OnboardingWithPermissions>();
        foreach (var option in OptionsToShuffle)
            option.Index = Random.Shared.Next(OptionsToShuffle.Count);
    }

    private void UpdateSelection()
    {
        // Only the last choice counts: a second click must not answer the next question too.
        _completion?.Stop();
        _completion = null;
        if (!MultiSelect && _selectedValues.Count > 0)
        {
            _completion = StartRoutine(CompleteSoon());
            return;
        }

        var isTooLittle = _selectedValues.Count < MinimumSelectionAmount;
        ContinueButton?.Disabled = isTooLittle;
        OnAllowProceed.Raise(isTooLittle);
    }

    private IEnumerator<Wait> CompleteSoon()
    {
        yield return Wait.Seconds(CompletionTransitionTime);
        // Whoever has gone back meanwhile has not answered yet.
        if (Group.AllowsInteraction(Object))
            SetOnboardingStepsComplete();
    }
}
