/*
 * Builds a switch row and a status text that follow UseProgressTrackers in the shared progress
 * data. A tap runs ToggleValue, which writes the data and tells the manager's listeners. The text
 * changes only through the subscription made in EnableStep, which calls HandleToggleTexts.
 */
using Orvo.UI.Visual;
using Tirro.Learning;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Rewards;

using Orvo.Core;

/// <summary>Whether the learner sees on other pages, too, how they get on.</summary>
internal sealed class ProgressTrackerToggle : LifecycleBehaviour
{
    private readonly TextLabel _statusText = Parts.Label("", "Caption 1");

    public ProgressTrackerToggle()
    {
        Row = Rows.Switch("sparkle", "Progress trackers",
            static () => Progression.ProgressionData.Value.UseProgressTrackers, ToggleValue).With(this);
        Status = new("Status") { _statusText };
    }

    public SceneObject Row { get; }

    /// <summary>What the switch has done.</summary>
    public SceneObject Status { get; }

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(Progression.ProgressionData.CursorUseProgressTrackers(), HandleToggleTexts);
    }

    private void HandleToggleTexts(bool isActive)
    {
        // Set without invoking, since ToggleValue would otherwise write the same value back and
        // raise the event again.
        Row.GetBelow<ToggleButton>()?.SetStateWithoutInvoke(isActive, animated: true);
        _statusText.Text = isActive
            ? "Progression elements like progress bar animations and level counters are active."
            : "Progression-related visuals are disabled throughout the app, except within the Progress page.";
    }

    /// <summary>Who wants to see no progress, wants no popups about it.</summary>
    private static void ToggleValue(bool on)
    {
        // Switching off clears the full-screen toasts too, and switching on doesn't bring them
        // back: on with toasts, then off, then on leaves trackers on and toasts off.
        Progression.ProgressionData.Swap(data => data with
        {
            UseProgressTrackers = on,
            UseFullScreenToasts = on && data.UseFullScreenToasts,
        });
        ProgressionManager.Instance?.OnToggleProgressTracking.Raise(on);
    }
}
