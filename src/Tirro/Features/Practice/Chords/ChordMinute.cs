using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Counts one minute. Until it runs, a button to start it stands where the tip will be.</summary>
internal sealed class ChordMinute : Behaviour
{
    private const float ExerciseTargetTime = 60, Pause = 0.3f;
    private const string Idle = "text-tertiary", Running = "text-primary", Done = "text-success-darker";

    private readonly TextLabel _timerText = Parts.Label("", "Number 1", Idle, HorizontalAlignment.Center);
    private readonly TextRandomizer _tip = PracticeTips.Build();
    private readonly SceneObject _bar = Progress.Bar(Place.Top(8, 212, PageFrame.Margin), 0, "accent1");
    private readonly SceneObject _tips, _startButton;
    private float _timer;
    private bool _isActive, _isPaused;

    public ChordMinute()
    {
        RectNode tips = Place.Bottom(68, 112, PageFrame.Margin), start = Place.Bottom(52, 120, PageFrame.Margin);
        _tips = new("Tip")
        {
            tips, new RoundedImage { Radius = Cards.Radius, Colour = Looks.Colour("blue/50") },
            Parts.Icon("info", Place.Left(18, 22, 22), "blue/700"),
            new SceneObject("Words") { Place.Inside(54, 0, 16, 0), _tip.Text, _tip },
        };
        _startButton = Buttons.Primary("Start", StartExercise, start);
        ShowTime(ExerciseTargetTime, 0);
        _ = new SceneObject("Minute")
        {
            RectNode.Fill(), this, new SceneObject("Time") { Place.Top(60, 144), _timerText },
            _bar, _tips, _startButton,
        };
        ShowStartState();
    }

    public SceneEvent OnStart { get; } = [];

    public SceneEvent OnComplete { get; } = [];

    public void StartExercise()
    {
        (_timer, _isActive, _isPaused) = (0, true, false);
        ShowTime(ExerciseTargetTime, 0);
        _timerText.Colour = Looks.Colour(Running);
        _tip.SetRandomTip();
        ShowStartState();
        OnStart.Raise();
    }

    public void PauseStrumming() => _isPaused = true;

    public void ContinueStrumming() => _isPaused = false;

    /// <summary>Another exercise has taken the place of the one that ran.</summary>
    public void Reset()
    {
        StopAllRoutines();
        _isActive = false;
        ShowTime(ExerciseTargetTime, 0);
        _timerText.Colour = Looks.Colour(Idle);
        ShowStartState();
    }

    protected override void UpdateStep()
    {
        if (!_isActive || _isPaused)
            return;
        _timer = Math.Min(_timer + Stage.Running.Clock.Delta, ExerciseTargetTime);
        ShowTime(_timer, _timer / ExerciseTargetTime);
        if (_timer < ExerciseTargetTime)
            return;
        _timerText.Colour = Looks.Colour(Done);
        _isActive = false;
        StartRoutine(Complete());
    }

    private IEnumerator<Wait> Complete()
    {
        yield return Wait.Seconds(Pause);
        OnComplete.Raise();
        ShowStartState();
    }

    private void ShowStartState() => (_tips.Active, _startButton.Active) = (_isActive, !_isActive);

    private void ShowTime(float seconds, float part)
    {
        _timerText.Text = TimeSpan.FromSeconds(seconds).ToString(@"mm\:ss", null);
        _bar.Require<ProgressBar>().Progress = 100 * part;
    }
}
