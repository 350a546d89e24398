/*
 * Activates the objects of the groups whose Id equals the selected option and deactivates the
 * other listed ones, on enabling and when the selection changes while enabled.
 */
namespace Tirro.Shell;

/// Shows one of several groups of objects. An object may belong to more than one.
public sealed class UIAlternatives : Component
{
    private string _defaultOption = "";

    public sealed class ConditionallyVisibleComponents
    {
        public string Id { get; set; } = "";

        public IReadOnlyList<SceneObject> Visible { get; set; } = [];
    }

    public IReadOnlyList<ConditionallyVisibleComponents> ConditionallyVisible { get; set; } = [];

    /// Empty for none.
    public string ApplyOptionWhenDisabled { get; set; } = "";

    public string SelectedOption
    {
        get => _defaultOption;
        set
        {
            if (_defaultOption == value)
                return;
            _defaultOption = value;
            // While disabled, the value is only stored, and EnableStep applies it later.
            if (ActiveAndEnabled)
                UpdateObjectVisibility(value);
        }
    }

    public void UpdateObjectVisibility(string visibleOption)
    {
        // Collected first, so that an object shared by a chosen and another group stays active. An
        // Id without a group hides all listed objects.
        HashSet<SceneObject> shown = [.. ConditionallyVisible.Where(group => group.Id == visibleOption).SelectMany(static group => group.Visible)];
        foreach (var target in ConditionallyVisible.SelectMany(static group => group.Visible).Distinct())
            target.Active = shown.Contains(target);
    }

    protected override void EnableStep() => UpdateObjectVisibility(_defaultOption);

    protected override void DisableStep()
    {
        // Leaves _defaultOption as it is, so enabling again restores the selection.
        if (ApplyOptionWhenDisabled.Length > 0)
            UpdateObjectVisibility(ApplyOptionWhenDisabled);
    }
}
