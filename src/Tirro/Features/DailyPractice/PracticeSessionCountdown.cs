namespace Tirro.Rewards;

/// <summary>How long it takes until the next day, when there is something new to practise.</summary>
public sealed class PracticeSessionCountdown : Behaviour
{
    /// <summary>In seconds: frames are far apart on a page where nothing else moves.</summary>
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
