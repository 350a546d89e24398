using System.Globalization;

namespace Tirro.Rewards;

/// <summary>How long it takes until the next day, when there is something new to practise.</summary>
public sealed class PracticeSessionCountdown : Behaviour
{
    private int _timeCheck;

    public required TextLabel TimerText { get; init; }

    /// <summary>In frames.</summary>
    public int TickLength { get; init; } = 30;

    protected override void StartStep() => Show();

    protected override void UpdateStep()
    {
        if (_timeCheck >= TickLength)
            Show();
        _timeCheck++;
    }

    private void Show()
    {
        _timeCheck = 0;
        var now = Stage.Running.Clock.LocalNow.LocalDateTime;
        TimerText.Text = (now.Date.AddDays(1) - now).ToString(@"hh\:mm\:ss", CultureInfo.InvariantCulture);
    }
}
