namespace Tirro.Learning;

/// Notices that a day has begun, also while the learner plays, and after a flight over the date line.
internal sealed class NewDay(Action begun) : Behaviour
{
    private const float Pause = 30;

    private DateTime _today = Today;

    private static DateTime Today => Stage.Running.Clock.LocalNow.Date;

    protected override void StartStep() => StartRoutine(Watch());

    private IEnumerator<Wait> Watch()
    {
        while (true)
        {
            yield return Wait.RealSeconds(Pause);
            // The system's zone is read only once otherwise.
            TimeZoneInfo.ClearCachedData();
            if (_today == Today)
                continue;
            _today = Today;
            begun();
        }
    }
}
