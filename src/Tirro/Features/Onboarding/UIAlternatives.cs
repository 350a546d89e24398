namespace Tirro.Shell;

/// <summary>Shows one of several groups of objects. An object may belong to more than one.</summary>
public sealed class UIAlternatives : Component
{
    private string _defaultOption = "";

    public sealed class ConditionallyVisibleComponents
    {
        public string Id { get; set; } = "";

        public IReadOnlyList<SceneObject> Visible { get; set; } = [];
    }

    public IReadOnlyList<ConditionallyVisibleComponents> ConditionallyVisible { get; set; } = [];

    /// <summary>The group to show when the component is disabled; empty to change nothing.</summary>
    public string ApplyOptionWhenDisabled { get; set; } = "";

    public string SelectedOption
    {
        get => _defaultOption;
        set
        {
            if (_defaultOption == value)
                return;
            _defaultOption = value;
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

    protected override void EnableStep() => UpdateObjectVisibility(_defaultOption);

    protected override void DisableStep()
    {
        if (ApplyOptionWhenDisabled.Length > 0)
            UpdateObjectVisibility(ApplyOptionWhenDisabled);
    }
}
