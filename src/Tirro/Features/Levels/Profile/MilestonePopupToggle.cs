using Orvo.UI.Visual;
using Tirro.Learning;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Rewards;

using Orvo.Core;

/// <summary>Whether a milestone fills the screen, or is told as any other level.</summary>
internal sealed class MilestonePopupToggle : LifecycleBehaviour
{
    private readonly TextLabel _statusText = Parts.Label("", "Caption 1");

    public MilestonePopupToggle()
    {
        Row = Rows.Switch("medal", "Milestone popups",
            static () => Progression.ProgressionData.Value.UseFullScreenToasts, ToggleValue).With(this);
        Status = new("Status") { _statusText };
    }

    public SceneObject Row { get; }

    /// <summary>What the switch has done. Without any progress to see there is nothing to say.</summary>
    public SceneObject Status { get; }

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(Progression.ProgressionData, HandleToggleTexts);
    }

    private void HandleToggleTexts(ProgressionData data)
    {
        Row.GetBelow<ToggleButton>()?.SetStateWithoutInvoke(data.UseFullScreenToasts, animated: true);
        Status.Active = data.UseProgressTrackers;
        _statusText.Text =
            data.UseFullScreenToasts ? "Milestone levels appear full-screen" : "Level-ups displayed as toasts only";
    }

    /// <summary>Popups are progress, too.</summary>
    private static void ToggleValue(bool on)
    {
        Progression.ProgressionData.Swap(data => data with
        {
            UseFullScreenToasts = on,
            UseProgressTrackers = on || data.UseProgressTrackers,
        });
        ProgressionManager.Instance?.OnToggleFullScreenPopups.Raise(on);
    }
}
