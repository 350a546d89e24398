namespace Tirro.Shell;

using Orvo.Core;

/// <summary>Notices when the learner's calendar day changes, even while they play or travel across the date
/// line.</summary>
internal sealed class DayChangeMonitor(Action onNewDay) : Behaviour
{
    private const float ZoneCheckSeconds = 30;

    /// <summary>The learner's calendar day. Pages that may stay open overnight subscribe to it.</summary>
    public static IObservable<DateTime> Today => Stage.GetState<State>().Today;

    protected override StepOrder Order => StepOrder.First;

    protected override void StartStep() => StartRoutine(UpdateZone());

    protected override void UpdateStep()
    {
        var today = Stage.GetState<State>().Today;
        if (today.Value == State.CurrentDate)
            return;
        onNewDay();
        today.Value = State.CurrentDate;
    }

    /// <summary>Clears the cached time zone regularly. The runtime would otherwise read it only once.</summary>
    private static IEnumerator<Wait> UpdateZone()
    {
        while (true)
        {
            yield return Wait.UnscaledSeconds(ZoneCheckSeconds);
            TimeZoneInfo.ClearCachedData();
        }
    }

    private sealed class State
    {
        public static DateTime CurrentDate => Stage.Running.Clock.LocalNow.Date;

        public Observable<DateTime> Today { get; } = new(CurrentDate);
    }
}
