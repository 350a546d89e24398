namespace Tirro.DailyPractice;

/// <summary>Shows the time until midnight, when there are new tasks.</summary>
public sealed class PracticeSessionCountdown : Behaviour
{
    /// <summary>The time between two updates in seconds. Two updates a second are enough, and leave the page idle in
    /// between.</summary>
    private const float TickLength = 0.5f;

    public required TextLabel TimerText { get; init; }

    protected override void EnableStep() => StartRoutine(Count());

    private IEnumerator<Wait> Count()
    {
        while (true)
        {
            var remaining = Stage.Running.Clock.TimeUntilMidnight;
            TimerText.Text = $"{(int)remaining.TotalHours:00}:{remaining.Minutes:00}:{remaining.Seconds:00}";
            yield return Wait.UnscaledSeconds(TickLength);
        }
    }
}
