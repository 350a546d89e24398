using Orvo.UI.Visual;
using Tirro.Learning;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Rewards;

using Orvo.Core;

/// <summary>How much the learner wants to hear of their progress elsewhere.</summary>
internal sealed class ProgressSettings : LifecycleBehaviour
{
    private readonly SceneObject _trackers, _milestones;
    private readonly TextLabel _status = Parts.Label("", "Caption 1");

    private ProgressSettings()
    {
        _trackers = Rows.Switch("sparkle", "Progress trackers", static () => Data.Value.UseProgressTrackers,
            ToggleTrackers);
        _milestones = Rows.Switch("medal", "Milestone popups", static () => Data.Value.UseFullScreenToasts,
            ToggleMilestones);
    }

    private static IMutableObservable<ProgressionData> Data => Progression.ProgressionData;

    public static void Show(Action explain) =>
        SheetFrame.Show("Progress settings", end => new ProgressSettings().Build(end, explain));

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(Data, Refresh);
    }

    private IEnumerable<SceneObject> Build(Dismissible end, Action explain)
    {
        return
        [
            Sections.Title("Your progress", "Done", () => end.Dismiss()),
            Rows.Card("Progress", _trackers, _milestones, Rows.Leading("info", "How levels work", () => GoTo(explain)))
                .With(this),
            new("Status") { _status },
            .. CompilerDirectives.DEVELOPMENT_BUILD
                ? [Tester("Record an event", ProgressionTester.Show), Tester("Test levels", ProgressionMetaDebug.Show),
                    Tester("Test a day", DailyTester.Show)]
                : Array.Empty<SceneObject>(),
        ];

        SceneObject Tester(string name, Action show) =>
            Buttons.Quiet(name, () => GoTo(show), Place.Middle(200, Buttons.CardHeight));

        void GoTo(Action next)
        {
            end.Dismiss();
            next();
        }
    }

    private void Refresh(ProgressionData data)
    {
        _trackers.GetBelow<ToggleButton>()?.SetStateWithoutInvoke(data.UseProgressTrackers, animated: true);
        _milestones.GetBelow<ToggleButton>()?.SetStateWithoutInvoke(data.UseFullScreenToasts, animated: true);
        _status.Text = !data.UseProgressTrackers
            ? "Progression-related visuals are disabled throughout the app, except within the Progress page."
            : "Progression elements like progress bar animations and level counters are active.\n"
                + (data.UseFullScreenToasts
                    ? "Milestone levels appear full-screen" : "Level-ups displayed as toasts only");
    }

    /// <summary>Who wants to see no progress, wants no popups about it.</summary>
    private static void ToggleTrackers(bool on)
    {
        Data.Swap(data => data with { UseProgressTrackers = on, UseFullScreenToasts = on && data.UseFullScreenToasts });
        ProgressionManager.Instance?.OnToggleProgressTracking.Raise(on);
    }

    private static void ToggleMilestones(bool on)
    {
        Data.Swap(data => data with { UseFullScreenToasts = on, UseProgressTrackers = on || data.UseProgressTrackers });
        ProgressionManager.Instance?.OnToggleFullScreenPopups.Raise(on);
    }
}
