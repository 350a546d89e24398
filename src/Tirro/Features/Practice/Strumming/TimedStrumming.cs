using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Counts in, and then the time that the learner strums.</summary>
internal sealed class TimedStrumming : Behaviour
{
    private const int CountInBeats = 4;

    /// <summary>The seconds between two counts.</summary>
    private const float SecondsPerCount = 0.5f;

    private readonly TextLabel _info = Parts.Label("", "Caption 1", "text-secondary");
    private readonly TextLabel _time = Parts.Label("", "Caption 1", "text-secondary", HorizontalAlignment.Right);
    private readonly TextLabel _count =
        Parts.Label("", "Number 1", null, HorizontalAlignment.Center, VerticalAlignment.Middle);
    private readonly SceneObject _bar = Progress.Bar(Anchored.Bottom(8), 0, "accent1");
    private readonly TirroStrumming _strumming;
    private readonly string _encouragement;

    /// <summary>The seconds that the learner has practised.</summary>
    private float _strumTimer;

    /// <summary>Whether the page itself has paused the practice, and will continue it.</summary>
    private bool _strummingPaused;
    private Routine? _countdown;

    public TimedStrumming(TirroStrumming strumming, string encouragement)
    {
        _strumming = strumming;
        _encouragement = encouragement;
        _ = new SceneObject("Time")
        {
            RectNode.Fill(), this, new SceneObject("Info") { _info },
            new SceneObject("Left") { _time }, _bar,
        };
        Countdown = new("Countdown", active: false)
        {
            Anchored.Middle(112, 112),
            new RoundedImage { Radius = CornerRadius.Capsule, Shadow = Theme.Elevation("2") },
            new SceneObject("Count") { _count },
        };
    }

    /// <summary>The count-in, shown above the picture.</summary>
    public SceneObject Countdown { get; }

    /// <summary>How long to practise, in seconds.</summary>
    public float StrumTargetTime { get; private set; } = 60;

    public bool StrummingActive { get; private set; }

    public SceneEvent Completed { get; } = [];

    private static bool IsCovered => PopupManager.Instance is { IsPopupOpen: true };

    public void SetupStrummingTime(float seconds)
    {
        StrumTargetTime = seconds;
        _strumTimer = 0;
        var minutes = (int)seconds / 60;
        _info.Text = "Practise for " + minutes switch
        {
            0 => $"{seconds} seconds",
            1 => "one minute",
            2 => "two minutes",
            _ => $"{minutes} minutes",
        };
        ShowTime();
    }

    public void BeginStrumming()
    {
        Cancel();
        _strumTimer = 0;
        ShowTime();
        _countdown = StartRoutine(CountdownAndStart());
    }

    public void ToggleStrumming()
    {
        if (Countdown.Active)
            return;
        _strumming.TogglePlayPause();
        StrummingActive = _strumming.IsPlaying;
        _info.Text = StrummingActive ? _encouragement : _strumTimer >= StrumTargetTime ? "Time's up" : "Paused";
    }

    public void PauseStrumming()
    {
        if (!StrummingActive)
            return;
        _strummingPaused = true;
        ToggleStrumming();
    }

    public void ContinueStrumming()
    {
        if (!_strummingPaused || IsCovered)
            return;
        _strummingPaused = false;
        ToggleStrumming();
    }

    /// <summary>Stops the practice and its sounds.</summary>
    public void Cancel()
    {
        _countdown?.Stop();
        Countdown.Active = false;
        StrummingActive = false;
        _strummingPaused = false;
        _strumming.Stop();
    }

    protected override void UpdateStep()
    {
        if (!StrummingActive)
            return;
        _strumTimer = Math.Min(_strumTimer + Stage.Running.Clock.Delta, StrumTargetTime);
        ShowTime();
        if (_strumTimer < StrumTargetTime)
            return;
        ToggleStrumming();
        Completed.Raise();
    }

    private IEnumerator<Wait> CountdownAndStart()
    {
        _info.Text = "Get ready...";
        Countdown.Active = true;
        for (var count = CountInBeats; count > 0; count--)
        {
            _count.Text = $"{count}";
            yield return Wait.Seconds(SecondsPerCount);
        }

        yield return Wait.Until(static () => !IsCovered);
        Countdown.Active = false;
        ToggleStrumming();
    }

    private void ShowTime()
    {
        _time.Text = TimeSpan.FromSeconds(Math.Ceiling(StrumTargetTime - _strumTimer)).ToString(@"mm\:ss", null);
        _bar.Require<ProgressBar>().Progress = 100 * _strumTimer / StrumTargetTime;
    }
}
