namespace Tirro.Learning;

using Orvo.Core;

/// <summary>Notices that a day has begun, also while the learner plays, and after a flight over the date
/// line.</summary>
internal sealed class NewDay(Action begun) : Behaviour
{
    private const float Pause = 30;

    /// <summary>By the learner's calendar. Pages may stay open over night.</summary>
    public static IObservable<DateTime> Today => Stage.GetState<State>().Today;

    protected override void StartStep() => StartRoutine(Watch());

    private IEnumerator<Wait> Watch()
    {
        var today = Stage.GetState<State>().Today;
        while (true)
        {
            yield return Wait.RealSeconds(Pause);
            // The system's zone is read only once otherwise.
            TimeZoneInfo.ClearCachedData();
            if (today.Value == State.Date)
                continue;
            begun();
            today.Value = State.Date;
        }
    }

    private sealed class State
    {
        public static DateTime Date => Stage.Running.Clock.LocalNow.Date;

        public Observable<DateTime> Today { get; } = new(Date);
    }
}
