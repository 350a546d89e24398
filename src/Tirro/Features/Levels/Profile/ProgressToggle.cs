using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>A switch of the progress settings, with a line that says what it does. The two switches can change each
/// other.</summary>
internal abstract class ProgressToggle : LifecycleBehaviour
{
    private readonly TextLabel _statusText = Parts.Label("", "Caption 1");

    protected ProgressToggle(string icon, string name)
    {
        Row = Rows.Switch(icon, name, () => IsOn(Progression.ProgressionData.Value), ToggleValue).With(this);
        Status = new("Status") { _statusText };
    }

    public SceneObject Row { get; }

    public SceneObject Status { get; }

    protected abstract bool IsOn(ProgressionData data);

    /// <summary>Returns the line below the switch. If it is empty, the line is hidden.</summary>
    protected abstract string Describe(ProgressionData data);

    protected abstract void ToggleValue(bool on);

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(Progression.ProgressionData, HandleToggleTexts);
    }

    private void HandleToggleTexts(ProgressionData data)
    {
        Row.GetBelow<ToggleButton>()?.SetStateWithoutInvoke(IsOn(data), animated: true);
        _statusText.Text = Describe(data);
        Status.Active = _statusText.Text.Length > 0;
    }
}

/// <summary>Shows or hides progress on other pages.</summary>
internal sealed class ProgressTrackerToggle() : ProgressToggle("sparkle", "Progress trackers")
{
    protected override bool IsOn(ProgressionData data) => data.UseProgressTrackers;

    protected override string Describe(ProgressionData data) => data.UseProgressTrackers
        ? "Progression elements like progress bar animations and level counters are active."
        : "Progression-related visuals are disabled throughout the app, except within the Progress page.";

    /// <summary>Switches the milestone popups off together with the trackers.</summary>
    protected override void ToggleValue(bool on)
    {
        Progression.ProgressionData.Swap(data => data with
        {
            UseProgressTrackers = on,
            UseFullScreenToasts = on && data.UseFullScreenToasts,
        });
        ProgressionManager.Instance?.OnToggleProgressTracking.Raise(on);
    }
}

/// <summary>Shows milestone levels in a popup, or as a toast like any other level.</summary>
internal sealed class MilestonePopupToggle() : ProgressToggle("medal", "Milestone popups")
{
    protected override bool IsOn(ProgressionData data) => data.UseFullScreenToasts;

    /// <summary>Empty while progress is hidden.</summary>
    protected override string Describe(ProgressionData data) => !data.UseProgressTrackers ? ""
        : data.UseFullScreenToasts ? "Milestone levels appear full-screen" : "Level-ups displayed as toasts only";

    /// <summary>Switches the trackers on together with the popups.</summary>
    protected override void ToggleValue(bool on)
    {
        Progression.ProgressionData.Swap(data => data with
        {
            UseFullScreenToasts = on,
            UseProgressTrackers = on || data.UseProgressTrackers,
        });
        ProgressionManager.Instance?.OnToggleFullScreenPopups.Raise(on);
    }
}
