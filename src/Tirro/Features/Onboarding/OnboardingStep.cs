using Orvo.Remoting.Analytics;
using Orvo.UI.Visual;
using Tirro.Shell;

namespace Tirro.Onboarding;

/// <summary>A question of the onboarding. The answers are reported to analytics and stored in the profile.</summary>
public sealed class OnboardingStep : Behaviour
{
    private readonly List<string> _selectedValues = [];
    private OnboardingWithPermissions? _onboarding;

    /// <summary>The short wait between a single answer and the next page.</summary>
    private Routine? _pendingCompletion;

    /// <summary>The key of the question in analytics and the profile.</summary>
    public string Key { get; set; } = "onboarding_step";

    /// <summary>The number of answers that the learner has to select before they can continue.</summary>
    public int MinimumSelectionAmount { get; set; }

    /// <summary>Whether several answers can be selected. Otherwise the first one leads to the next page.</summary>
    public bool MultiSelect { get; set; }

    public SimpleButton? ContinueButton { get; set; }

    /// <summary>Raised when the question was answered.</summary>
    public SceneEvent OnDone { get; } = new();

    public SceneEvent OnSkipped { get; } = new();

    /// <summary>Raised when the answers from before a restart were selected again.</summary>
    public SceneEvent OnRestored { get; } = new();

    /// <summary>Raised with true if too few answers are selected to continue, and with false once there are
    /// enough.</summary>
    public SceneEvent<bool> OnAllowProceed { get; } = new();

    /// <summary>The seconds between a single answer and the next page.</summary>
    public float CompletionTransitionTime { get; set; } = 0.25f;

    /// <summary>Answers that are shown in a random order.</summary>
    public IReadOnlyList<SceneObject> OptionsToShuffle { get; set; } = [];

    /// <summary>Whether the answers are also stored in the profile, and attached to later analytics events.</summary>
    public bool SetAnalyticsProperty { get; set; } = true;

    /// <summary>The selected answers, in the order of selection.</summary>
    public IReadOnlyList<string> SelectedValues => _selectedValues;

    /// <summary>Reports an answer to a question.</summary>
    public sealed class OnboardingEvent : ITypedEvent
    {
        public string OnboardingStep = "";
        public string Selection = "";
        public string Template = "";
    }

    /// <summary>Selects an answer. If only one is allowed, the others are deselected, and the next page follows
    /// soon.</summary>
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

    /// <summary>Reports and stores the answers, and continues.</summary>
    public void SetOnboardingStepsComplete()
    {
        var template = _onboarding?.Id ?? "";
        foreach (var value in _selectedValues)
            Analytics.Track(new OnboardingEvent { OnboardingStep = Key, Selection = value, Template = template });
        if (SetAnalyticsProperty && _selectedValues.Count > 0)
            UserProps.SetUserProperty(Key, string.Join(',', _selectedValues));
        OnDone.Raise();
    }

    /// <summary>Skips the question, and deletes an earlier answer.</summary>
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

    protected override void StartStep() => RestoreAnswers();

    /// <summary>Selects the answers that the learner gave before the program was closed. The page stays open, since
    /// they haven't been confirmed.</summary>
    private void RestoreAnswers()
    {
        if (_selectedValues.Count > 0 || !SetAnalyticsProperty || !UserProps.TryGetUserProperty(Key, out var stored))
            return;
        var values = stored?.Split(',') ?? [];
        foreach (var answer in Object.GetAllBelow<OnboardingButton>()
            .Where(answer => values.Contains(answer.TextValue)))
        {
            answer.ShowSelected();
            _selectedValues.Add(answer.TextValue);
        }

        if (MultiSelect)
            UpdateSelection();
        OnRestored.Raise();
    }

    private void UpdateSelection()
    {
        // Only the last answer counts. If both went on to the next page, they would skip its question.
        _pendingCompletion?.Stop();
        _pendingCompletion = null;
        if (!MultiSelect && _selectedValues.Count > 0)
        {
            _pendingCompletion = StartRoutine(CompleteSoon());
            return;
        }

        var isTooFew = _selectedValues.Count < MinimumSelectionAmount;
        ContinueButton?.Disabled = isTooFew;
        OnAllowProceed.Raise(isTooFew);
    }

    private IEnumerator<Wait> CompleteSoon()
    {
        yield return Wait.Seconds(CompletionTransitionTime);
        // The learner may have gone back meanwhile.
        if (Group.AllowsInteraction(Object))
            SetOnboardingStepsComplete();
    }
}
