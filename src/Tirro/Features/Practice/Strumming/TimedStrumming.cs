using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Lets the learner strum for a chosen time. It counts in first, and shows how much time is left.</summary>
internal sealed class TimedStrumming : Behaviour
{
    private readonly TextLabel _infoText = Parts.Label("", "Caption 1", "text-secondary");
    private readonly TextLabel _timeText = Parts.Label("", "Caption 1", "text-secondary", HorizontalAlignment.Right);
    private readonly TextLabel _countText =
        Parts.Label("", "Number 1", null, HorizontalAlignment.Center, VerticalAlignment.Middle);
    private readonly SceneObject _bar = Progress.Bar(Anchored.Bottom(8), 0, "accent1");
    private readonly TirroStrumming _strumming;
    private readonly string _encouragement;

    /// <summary>Whether the page has paused the practice, not the learner. It continues when the page allows
    /// it.</summary>
    private bool _isPausedByPage;
    private Routine? _countdown;

    public TimedStrumming(TirroStrumming strumming, string encouragement)
    {
        _strumming = strumming;
        _encouragement = encouragement;
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject("Time")
        {
            RectNode.Fill(), this, new SceneObject("Info") { _infoText },
            new SceneObject("Left") { _timeText }, _bar,
        };
        Countdown = new("Countdown", active: false)
        {
            Anchored.Middle(112, 112),
            new RoundedImage { Radius = CornerRadius.Capsule, Shadow = Theme.Elevation("2") },
            new SceneObject("Count") { _countText },
        };
    }

    /// <summary>The count-in, shown above the picture.</summary>
    public SceneObject Countdown { get; }

    /// <summary>The beats of a bar, which are counted in the tempo of the pattern before it begins.</summary>
    public int CountInBeats { private get; set; } = 4;

    /// <summary>How long to practise, in seconds.</summary>
    public float StrumTargetTime { get; private set; } = 60;

    /// <summary>How long the learner has strummed so far.</summary>
    public float PractisedSeconds { get; private set; }

    public bool IsStrumming { get; private set; }

    public SceneEvent Completed { get; } = [];

    private static bool IsCovered => PopupManager.Instance is { IsPopupOpen: true };

    /// <summary>Sets how long to practise, and starts the time from zero.</summary>
    public void SetupStrummingTime(float seconds)
    {
        StrumTargetTime = seconds;
        PractisedSeconds = 0;
        var minutes = (int)seconds / 60;
        _infoText.Text = "Practise for " + minutes switch
        {
            0 => $"{seconds} seconds",
            1 => "one minute",
            2 => "two minutes",
            _ => $"{minutes} minutes",
        };
        ShowTime();
    }

    /// <summary>Shows a practice that was left after some seconds. It is paused.</summary>
    public void Resume(float practisedSeconds)
    {
        PractisedSeconds = practisedSeconds;
        _infoText.Text = "Paused";
        ShowTime();
    }

    /// <summary>Counts in, and then starts the practice from its beginning.</summary>
    public void BeginStrumming()
    {
        Cancel();
        PractisedSeconds = 0;
        ShowTime();
        _countdown = StartRoutine(CountdownAndStart());
    }

    /// <summary>Starts, pauses or continues the practice. It does nothing during the count-in.</summary>
    public void ToggleStrumming()
    {
        if (Countdown.Active)
            return;
        _strumming.TogglePlayPause();
        IsStrumming = _strumming.IsPlaying;
        _infoText.Text = IsStrumming ? _encouragement
            : PractisedSeconds >= StrumTargetTime ? "Time's up" : "Paused";
    }

    /// <summary>Pauses the practice for the page, such as while a popup covers it.</summary>
    public void PauseStrumming()
    {
        if (!IsStrumming)
            return;
        _isPausedByPage = true;
        ToggleStrumming();
    }

    /// <summary>Continues a practice that the page has paused, unless a popup still covers it.</summary>
    public void ContinueStrumming()
    {
        if (!_isPausedByPage || IsCovered)
            return;
        _isPausedByPage = false;
        ToggleStrumming();
    }

    /// <summary>Stops the practice and its sounds.</summary>
    public void Cancel()
    {
        _countdown?.Stop();
        Countdown.Active = false;
        IsStrumming = false;
        _isPausedByPage = false;
        _strumming.Stop();
    }

    protected override void UpdateStep()
    {
        if (!IsStrumming)
            return;
        PractisedSeconds = Math.Min(PractisedSeconds + Stage.Running.Clock.Delta, StrumTargetTime);
        ShowTime();
        if (PractisedSeconds < StrumTargetTime)
            return;
        ToggleStrumming();
        Completed.Raise();
    }

    private IEnumerator<Wait> CountdownAndStart()
    {
        _infoText.Text = "Get ready...";
        Countdown.Active = true;
        for (var count = CountInBeats; count > 0; count--)
        {
            _countText.Text = $"{count}";
            yield return Wait.Seconds(60 / _strumming.Tempo);
        }

        yield return Wait.Until(static () => !IsCovered);
        Countdown.Active = false;
        ToggleStrumming();
    }

    private void ShowTime()
    {
        var remaining = TimeSpan.FromSeconds(Math.Ceiling(StrumTargetTime - PractisedSeconds));
        _timeText.Text = remaining.ToString(@"mm\:ss", null);
        _bar.GetOrAdd<ProgressBar>().Progress = 100 * PractisedSeconds / StrumTargetTime;
    }
}
