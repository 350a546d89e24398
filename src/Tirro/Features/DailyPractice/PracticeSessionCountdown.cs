namespace Tirro.Rewards;

/// <summary>Shows the time until midnight, when there are new tasks.</summary>
public sealed class PracticeSessionCountdown : Behaviour
{
    /// <summary>The seconds between updates. Two a second are enough, and leave the page idle in between.</summary>
    private const float TickLength = 0.5f;

    public required TextLabel TimerText { get; init; }

    protected override void EnableStep() => StartRoutine(Count());

    private IEnumerator<Wait> Count()
    {
        while (true)
        {
            var left = Stage.Running.Clock.TimeUntilMidnight;
            TimerText.Text = $"{(int)left.TotalHours:00}:{left.Minutes:00}:{left.Seconds:00}";
            yield return Wait.RealSeconds(TickLength);
        }
    }
}
