using System.Globalization;

namespace Spare;

/// <summary>Counts down to zero, and then raises an event.</summary>
public sealed class Countdown : Behaviour
{
    private float _currentTime;

    public required TextLabel TimerText { get; init; }

    /// <summary>The initial time in seconds.</summary>
    public float StartTime { get; init; } = 600;

    /// <summary>The format of the text. {0} stands for the minutes, {1} for the seconds within the minute, {2} for all
    /// seconds, and {3} for the hours.</summary>
    public string FormatString { get; init; } = "{0:00}:{1:00}";

    public SceneEvent OnTimerComplete { get; } = [];

    protected override void StartStep()
    {
        _currentTime = StartTime;
        UpdateText();
    }

    protected override void UpdateStep()
    {
        if (_currentTime <= 0)
            return;
        _currentTime = Math.Max(0, _currentTime - Stage.Running.Clock.Delta);
        UpdateText();
        if (_currentTime == 0)
            OnTimerComplete.Raise();
    }

    private void UpdateText()
    {
        var seconds = (int)_currentTime;
        TimerText.Text = string.Format(
            CultureInfo.InvariantCulture, FormatString, seconds / 60, seconds % 60, seconds, seconds / 3600);
    }
}
