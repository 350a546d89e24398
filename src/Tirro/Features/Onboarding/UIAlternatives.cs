namespace Tirro.Onboarding;

/// <summary>Shows one of several groups of objects, and hides the others. An object may belong to several
/// groups.</summary>
public sealed class UIAlternatives : Component
{
    private string _selectedOption = "";

    /// <summary>A group of objects, with the option that shows it.</summary>
    public sealed class ConditionallyVisibleComponents
    {
        public string Id { get; set; } = "";

        public IReadOnlyList<SceneObject> Visible { get; set; } = [];
    }

    public IReadOnlyList<ConditionallyVisibleComponents> ConditionallyVisible { get; set; } = [];

    /// <summary>The id of the group to show when the component is disabled. If empty, nothing changes then.</summary>
    public string ApplyOptionWhenDisabled { get; set; } = "";

    /// <summary>The id of the group that is shown.</summary>
    public string SelectedOption
    {
        get => _selectedOption;
        set
        {
            if (_selectedOption == value)
                return;
            _selectedOption = value;
            if (ActiveAndEnabled)
                UpdateObjectVisibility(value);
        }
    }

    public void UpdateObjectVisibility(string visibleOption)
    {
        var groupsByObject = ConditionallyVisible
            .SelectMany(static group => group.Visible, static (group, part) => (part, group.Id))
            .ToLookup(static pair => pair.part, static pair => pair.Id);
        foreach (var groups in groupsByObject)
            groups.Key.Active = groups.Contains(visibleOption);
    }

    protected override void EnableStep() => UpdateObjectVisibility(_selectedOption);

    protected override void DisableStep()
    {
        if (ApplyOptionWhenDisabled.Length > 0)
            UpdateObjectVisibility(ApplyOptionWhenDisabled);
    }
}
