using Orvo.UI.Visual;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The timer of the exercise in which the learner changes between two chords for one minute, with a tip below
/// it. Before the start, a start button takes the place of the tip.</summary>
internal sealed class ChordMinute : Behaviour, ISizeListener
{
    /// <summary>The y of the two chords, below the time.</summary>
    public const float ChordsTop = 240;
    public const float PairWidth = 372;
    public const float PairHeight = 384;

    /// <summary>The length of the exercise.</summary>
    private const float ExerciseSeconds = 60;
    private const float CompletionDelaySeconds = 0.3f;
    private const string IdleColour = "text-tertiary";
    private const string RunningColour = "text-primary";
    private const string DoneColour = "text-success-darker";

    private readonly TextLabel _timerText = Parts.Label("", "Number 1", IdleColour, HorizontalAlignment.Center);
    private readonly TextRandomizer _tip = PracticeTips.Build();
    private readonly SceneObject _bar = Progress.Bar(Anchored.Top(8, 208, PageFrame.Margin), 0, "accent1");
    private readonly SceneObject _tipCard;
    private readonly SceneObject _startButton;
    private bool _isActive;
    private bool _isPaused;

    public ChordMinute()
    {
        var tipsRect = Anchored.Bottom(68, 0, PageFrame.Margin);
        var startRect = Anchored.Bottom(52, 0, PageFrame.Margin);
        _tipCard = new("Tip")
        {
            tipsRect, new RoundedImage { Radius = Cards.Radius, Colour = Theme.Colour("blue/50") },
            Parts.Icon("info", Anchored.Left(18, 22, 22), "blue/700"),
            new SceneObject("Words") { Anchored.Inside(54, 0, 16, 0), _tip.Text, _tip },
        };
        _startButton = Buttons.Primary("Start", StartExercise, startRect)
            .With(new PageFooter()).With(new Shortcut { Key = Key.Space });
        ShowTime();
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject("Minute")
        {
            RectNode.Fill(), this,
            PracticeLayout.PlaceInMiddle(new SceneObject("Time") { Anchored.Top(60, 141), _timerText },
                _bar.With(new MaxFormWidth { IsParentScaled = true })),
            _tipCard.With(new MaxFormWidth()), _startButton.With(new MaxFormWidth()),
        };
        // The exercise can only start once its chords have loaded.
        _tipCard.Active = _startButton.Active = false;
    }

    /// <summary>The seconds that have passed. They are saved when the learner leaves the page for a moment.</summary>
    public float Seconds { get; private set; }

    /// <summary>The tips, of which one is shown each time.</summary>
    public IReadOnlyList<string> Tips { set => _tip.Tips = value; }

    public SceneEvent OnStart { get; } = [];

    public SceneEvent OnComplete { get; } = [];

    /// <summary>Places the tip right below the chords, if the screen is high enough.</summary>
    public void SizeChanged()
    {
        var chordsHeight = PairHeight * (Rect.Width - 2 * PageFrame.Margin) / PairWidth;
        // The tip needs 92 units with its gap.
        var y = Math.Clamp(Rect.Height - ChordsTop - chordsHeight - 92, 112, 172);
        _tipCard.Rect.Position = new(0, y);
        _startButton.Rect.Position = new(0, y + 8);
    }

    public void StartExercise()
    {
        _isActive = true;
        _isPaused = false;
        ShowTime();
        _timerText.Colour = Theme.Colour(RunningColour);
        ShowStartState();
        OnStart.Raise();
    }

    /// <summary>Stops the time while something covers the page.</summary>
    public void PauseStrumming() => _isPaused = true;

    public void ContinueStrumming() => _isPaused = false;

    /// <summary>Prepares the minute for a new or a resumed exercise, some seconds into it.</summary>
    public void Reset(float seconds)
    {
        StopAllRoutines();
        _isActive = false;
        Seconds = seconds;
        ShowTime();
        _timerText.Colour = Theme.Colour(IdleColour);
        ShowStartState();
    }

    protected override void UpdateStep()
    {
        if (!_isActive || _isPaused)
            return;
        NoticeQueue.MarkPlaying();
        Seconds = Math.Min(Seconds + Stage.Running.Clock.Delta, ExerciseSeconds);
        ShowTime();
        if (Seconds < ExerciseSeconds)
            return;
        _timerText.Colour = Theme.Colour(DoneColour);
        _isActive = false;
        StartRoutine(Complete());
    }

    private IEnumerator<Wait> Complete()
    {
        yield return Wait.Seconds(CompletionDelaySeconds);
        OnComplete.Raise();
        Seconds = 0;
        ShowStartState();
    }

    private void ShowStartState()
    {
        _tipCard.Active = _isActive;
        _startButton.Active = !_isActive;
    }

    /// <summary>Shows how much of the minute is left.</summary>
    private void ShowTime()
    {
        _timerText.Text = TimeSpan.FromSeconds(Math.Ceiling(ExerciseSeconds - Seconds)).ToString(@"mm\:ss", null);
        _bar.GetOrAdd<ProgressBar>().Progress = 100 * Seconds / ExerciseSeconds;
    }
}
