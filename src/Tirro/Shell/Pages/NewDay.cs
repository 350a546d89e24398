namespace Tirro.Learning;

using Orvo.Core;

/// <summary>Notices when the learner's calendar day changes, even while they play or travel across the date
/// line.</summary>
internal sealed class NewDay(Action begun) : Behaviour
{
    private const float Pause = 30;

    /// <summary>The learner's calendar day. Pages that may stay open overnight subscribe to it.</summary>
    public static IObservable<DateTime> Today => Stage.GetState<State>().Today;

    protected override void StartStep() => StartRoutine(Watch());

    private IEnumerator<Wait> Watch()
    {
        var today = Stage.GetState<State>().Today;
        while (true)
        {
            yield return Wait.RealSeconds(Pause);
            // Otherwise .NET reads the system's time zone only once.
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
