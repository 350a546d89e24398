using Orvo.Music.Instrument;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Streak;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Runs an exercise with chords, from one to the next up to the end screen.</summary>
internal sealed class ChordPracticeViewContent : ChordPracticeLink.Content
{
    private const string TunerUrl = "tune/?navigate_back=True";

    /// <summary>Long enough to see the check mark.</summary>
    private const float DelayBetweenChords = 1.5f;

    /// <summary>The pause between two chords of the chord minute.</summary>
    private const float DelayBetweenChanges = 0.5f;

    /// <summary>The pause between two questions of the quiz.</summary>
    private const float DelayBetweenQuestions = 1;

    /// <summary>How long listening pauses when the application plays a chord. It includes the delay of a wireless
    /// loudspeaker.</summary>
    private const float MuteSeconds = 2.5f;
    private const float ShortMuteSeconds = 0.1f;

    /// <summary>If the microphone couldn't hear for this long, the end screen doesn't claim that chords were
    /// heard.</summary>
    private const float MaxUnheardSeconds = 30;

    private readonly ChordPracticeScreen _screen;
    private readonly ChordListener _listener;
    private readonly PageTutorial _tutorial;
    private IReadOnlyList<IReadOnlyList<string>> _chordList = [];
    private IStringInstrumentDefinition? _stringInstrumentDefinition;
    private ChordPracticeCheckpoint _progress = new();

    /// <summary>The page's URL, under which its progress is saved.</summary>
    private string _url = "";
    private Routine? _nextStep;

    /// <summary>Whether a chord is expected. It is false between two chords, and after the last one.</summary>
    private bool _isExpecting;
    private bool _isOver;

    public ChordPracticeViewContent(ExerciseTypes exerciseType)
    {
        ExerciseType = exerciseType;
        _listener = new(SkipChord, static () => RouterSingleton.PushUrl(TunerUrl))
        {
            AsksForTuning = exerciseType == ExerciseTypes.ChordPractice,
        };
        // The microphone is only asked for when there is a chord to play.
        _listener.Object.Active = false;
        _screen = new(exerciseType, OnQuizSolved, DisableChordTracking, () => _tutorial?.Run());
        _tutorial = ChordPracticeTutorial.Build(exerciseType, _screen);
        if (_screen.Minute is { } minute)
        {
            minute.OnStart.AddListener(() => SetNextChord(0));
            minute.OnComplete.AddListener(CompletePractice);
            _listener.Overlay.Covered.AddListener(minute.PauseStrumming);
            _listener.Overlay.Uncovered.AddListener(minute.ContinueStrumming);
        }

        _listener.Evaluator.OnUpdateCompleteness.AddListener(SetDetectionCompleteness);
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject("Content")
        {
            RectNode.Fill(), this, new SleepBlocker { IsInUse = () => _listener.Evaluator.ReadTones().Length > 0 },
            PageFrame.Background(), _screen.Object, _screen.NoChordsMessage, _tutorial.Object,
        };
        if (exerciseType != ExerciseTypes.ChordQuiz)
            _screen.TaskArea.Add(_listener.Object);
    }

    /// <summary>The exercises with chords, which share this page.</summary>
    public enum ExerciseTypes
    {
        ChordPractice,
        ChordMinute,
        ChordQuiz,
    }

    /// <summary>What is reported about an exercise: a chord that is done, or its end.</summary>
    public enum ChordEventType
    {
        CorrectChord,
        PracticeDone,
    }

    public ExerciseTypes ExerciseType { get; }

    /// <summary>The seconds before the end screen.</summary>
    public float CompletionDelay { get; init; } = 0.3f;

    /// <summary>The chords from which wrong answers are drawn.</summary>
    public IReadOnlyList<string> FullChordSet { get; init; } = OfferedChords.Beginner;

    /// <summary>Raised with the current chord when it is done, and once more at the end of the exercise.</summary>
    public SceneEvent<ChordEventType, string> OnChordEvent { get; } = new();

    /// <summary>Raised when the learner starts the exercise again at its end.</summary>
    public SceneEvent OnPlayAgain { get; } = [];

    /// <summary>Raised when the expected chord is heard.</summary>
    public SceneEvent OnAcceptChord => _listener.Evaluator.OnAcceptChord;

    public string CurrentChord => _chordList[_progress.Block][_progress.Chord];

    public ChordPracticeCheckpoint Checkpoint => _progress with { Seconds = _screen.Minute?.Seconds ?? 0 };

    /// <summary>Starts the exercise again.</summary>
    public void ResetChordPractice() => SetContent(Value.ChordPractice.Chords, Value.InstrumentDefinition);

    /// <summary>Asks for the next chord after a delay in seconds.</summary>
    public void SetNextChord(float delay) => StartNextStep(SetNextChordCrt(delay));

    /// <summary>Completes the current chord, and continues with the next one.</summary>
    public void CompleteChord() => CompleteChord(isPlayed: true);

    private void CompleteChord(bool isPlayed)
    {
        if (!_isExpecting)
            return;
        _isExpecting = false;
        if (isPlayed)
            _progress = _progress with { Played = _progress.Played + 1 };
        _listener.StopListening();
        OnChordEvent.Raise(ChordEventType.CorrectChord, CurrentChord);
        switch (ExerciseType)
        {
            case ExerciseTypes.ChordMinute:
                _screen.Items[_progress.Chord].CompleteChord(isPlayed);
                // The minute alternates between its two chords.
                _progress = _progress with { Chord = 1 - _progress.Chord };
                _screen.Items[_progress.Chord].ResetAnim();
                SetNextChord(DelayBetweenChanges);
                return;
            case ExerciseTypes.ChordPractice:
                _screen.Items[0].CompleteChord(isPlayed);
                _screen.Instructions.Text = ChordPracticeInstructions.RespondToChord(isPlayed);
                break;
        }

        GoToNextChord();
    }

    /// <summary>Ends the exercise, and shows the end screen.</summary>
    public void CompletePractice()
    {
        _isExpecting = false;
        _isOver = true;
        _listener.StopListening();
        if (ExerciseType != ExerciseTypes.ChordQuiz)
            OnChordEvent.Raise(ChordEventType.PracticeDone, CurrentChord);
        _screen.Instructions.Text = "";
        _nextStep?.Stop();
        var played = _progress.Played;
        var isHeard = _progress is { UnheardChords: 0, UnheardSeconds: < MaxUnheardSeconds };
        var done = ExerciseType == ExerciseTypes.ChordQuiz ? _progress.FoundAtOnce : played;
        var ending = ChordPracticeEnding.CreateEndScreen(ExerciseType, _chordList, done, isHeard);
        // If no chord was played, the learner can go on to the next lesson, but nothing counts as practice.
        StreakManager.ShowEndScreenPopup(
            ending with { Delay = CompletionDelay }, _url,
            played > 0 || !isHeard ? SceneData.OnChordContentCompleted.Raise : SceneData.OnNothingPlayed.Raise,
            _ => PlayAgain()).LogErrors();
    }

    public void SetDetectionCompleteness(float completeness)
    {
        if (_isExpecting)
        {
            _screen.Items[ExerciseType == ExerciseTypes.ChordMinute ? _progress.Chord : 0]
                .SetCompletenessAnim(completeness);
        }
    }

    /// <summary>Stops listening for a moment, as for a short sound.</summary>
    public void DisableChordTrackingShort() => _listener.Pause(ShortMuteSeconds);

    /// <summary>Stops listening while the application plays a chord.</summary>
    public void DisableChordTracking() => _listener.Pause(MuteSeconds);

    protected override void StartStep()
    {
        base.StartStep();
        if (!_screen.NoChordsMessage.Active)
            _tutorial.RunAtFirstVisit();
        _screen.UpdateVideoButtons().LogErrors();
    }

    /// <summary>Saves the progress while the learner visits a video or the tuner.</summary>
    protected override void DisableStep()
    {
        base.DisableStep();
        var willReturn = _url == RouterSingleton.PreviousUrl || _url == RouterSingleton.CurrentUrl;
        if (!_isOver && _url.Length > 0 && willReturn)
            SuspendedActivity.Suspend(_url, Checkpoint);
    }

    /// <summary>Waits for another press of the start button, so that the minute doesn't run on by itself when the
    /// window is restored.</summary>
    protected override void OnEnterBackground()
    {
        if (ExerciseType == ExerciseTypes.ChordMinute && !_isOver)
            SetContent(Value.ChordPractice.Chords, Value.InstrumentDefinition);
    }

    protected override void ModelDidUpdate(ChordPracticeViewModel newValue)
    {
        SetContent(newValue.ChordPractice.Chords, newValue.InstrumentDefinition);
        base.ModelDidUpdate(newValue);
    }

    protected override void UpdateStep()
    {
        if (_isExpecting && !_listener.IsHearing)
            _progress = _progress with { UnheardSeconds = _progress.UnheardSeconds + Stage.Running.Clock.Delta };
        // Lets developers go through an exercise without an instrument.
        if (CompilerDirectives.DEVELOPMENT_BUILD && Stage.Running.Keys.IsPressed(Key.F4))
            CompleteChord();
    }

    private void SetContent(IReadOnlyList<IReadOnlyList<string>> blocks, IStringInstrumentDefinition? instrument)
    {
        if (instrument is null || blocks.Count == 0 && _chordList.Count > 0)
            return;
        _nextStep?.Stop();
        _isExpecting = false;
        _listener.StopListening();
        _listener.Evaluator.SetInstrument(instrument);
        _stringInstrumentDefinition = instrument;
        var chords = instrument.SelectPlayable(blocks);
        var url = RouterSingleton.CurrentUrl;
        // The exercise continues where it was if only the tuning has changed.
        var isSame = !_isOver && url == _url && chords.Count == _chordList.Count
            && chords.Zip(_chordList).All(static groups => groups.First.SequenceEqual(groups.Second));
        var progress = isSame ? Checkpoint : new();
        _chordList = chords;
        _screen.NoChordsMessage.Active = _chordList.Count == 0
            || ExerciseType == ExerciseTypes.ChordMinute && _chordList[0].Count < 2;
        _listener.Object.Active = !_screen.NoChordsMessage.Active;
        if (_screen.NoChordsMessage.Active)
            return;
        _url = url;
        _listener.WantsPlucks = Value.IsPicked;
        StartExercise(instrument, SuspendedActivity.Resume<ChordPracticeCheckpoint>(url) ?? progress);
    }

    private void StartExercise(IStringInstrumentDefinition instrument, ChordPracticeCheckpoint progress)
    {
        _progress = progress;
        _isOver = false;
        _screen.SetTips(PracticeTips.SelectFor(instrument, _chordList.SelectMany(static group => group)));
        _screen.ShowInstructions();
        _screen.ProgressBar.Setup(_chordList);
        _screen.ProgressBar.SetSteps(progress.Block, progress.Chord);
        switch (ExerciseType)
        {
            case ExerciseTypes.ChordPractice:
                _screen.Items[0].SetContent(_chordList[progress.Block], instrument, progress.Chord);
                SetNextChord(0);
                break;
            case ExerciseTypes.ChordMinute:
                _screen.Items[0].SetContent([_chordList[0][0]], instrument);
                _screen.Items[1].SetContent([_chordList[0][1]], instrument);
                _screen.Instructions.Text = ChordPracticeInstructions.AskForChanges(_chordList[0]);
                _screen.Minute?.Reset(progress.Seconds);
                _listener.WaitForStart();
                break;
            case ExerciseTypes.ChordQuiz:
                CreateChordQuiz(instrument);
                break;
            default:
                throw new InvalidOperationException($"There is no exercise {ExerciseType}.");
        }
    }

    private void PlayAgain()
    {
        ResetChordPractice();
        OnPlayAgain.Raise();
    }

    private void OnQuizSolved(bool isFirstTry)
    {
        if (isFirstTry)
            _progress = _progress with { FoundAtOnce = _progress.FoundAtOnce + 1 };
        CompleteChord();
    }

    /// <summary>Starts the next step, and stops one that is still waiting.</summary>
    private void StartNextStep(IEnumerator<Wait> steps)
    {
        _nextStep?.Stop();
        _nextStep = StartRoutine(steps);
    }

    /// <summary>Skips the chord. It only counts as played if the microphone couldn't hear it.</summary>
    private void SkipChord()
    {
        var isReported = !_listener.IsHearing;
        if (isReported && _isExpecting)
            _progress = _progress with { UnheardChords = _progress.UnheardChords + 1 };
        CompleteChord(isReported);
    }

    /// <summary>Goes to the next chord, to the next group, or to the end.</summary>
    private void GoToNextChord()
    {
        var isQuiz = ExerciseType == ExerciseTypes.ChordQuiz;
        if (_progress.Chord < _chordList[_progress.Block].Count - 1)
        {
            _progress = _progress with { Chord = _progress.Chord + 1 };
            StartNextStep(isQuiz ? SetNextChordQuiz() : SetNextChordCrt(DelayBetweenChords));
        }
        else if (!isQuiz && _progress.Block < _chordList.Count - 1)
        {
            _progress = _progress with { Block = _progress.Block + 1, Chord = 0 };
            StartNextStep(SetNextBlock());
        }
        else
        {
            _screen.ProgressBar.SetSteps(_progress.Block + 1, 0);
            CompletePractice();
            return;
        }

        _screen.ProgressBar.SetSteps(_progress.Block, _progress.Chord);
    }

    private IEnumerator<Wait> SetNextChordCrt(float delay)
    {
        yield return Wait.Seconds(delay);
        if (ExerciseType == ExerciseTypes.ChordMinute)
        {
            _screen.Items[_progress.Chord].DoScaleAnim(true);
        }
        else
        {
            _screen.Instructions.Text = ChordPracticeInstructions.AskForChord(
                _chordList[_progress.Block], _progress.Chord, _listener.WantsPlucks);
            _screen.Items[0].SetNextChord(_progress.Chord);
        }

        SetTargetChord();
    }

    private IEnumerator<Wait> SetNextBlock()
    {
        _screen.ShowTip();
        yield return Wait.Seconds(DelayBetweenChords);
        if (_stringInstrumentDefinition is { } instrument)
            _screen.Items[0].SetContent(_chordList[_progress.Block], instrument);
        _screen.ShowInstructions();
        _screen.Instructions.Text = ChordPracticeInstructions.IntroduceGroup(
            _chordList[_progress.Block], _listener.WantsPlucks);
        SetTargetChord();
    }

    private IEnumerator<Wait> SetNextChordQuiz()
    {
        yield return Wait.Seconds(DelayBetweenQuestions);
        if (_stringInstrumentDefinition is { } instrument)
            CreateChordQuiz(instrument);
    }

    private void SetTargetChord()
    {
        _isExpecting = true;
        if (_stringInstrumentDefinition is { } instrument)
            _listener.Expect(instrument, CurrentChord, _chordList.SelectMany(static group => group));
    }

    private void CreateChordQuiz(IStringInstrumentDefinition instrument)
    {
        _screen.Quiz?.Ask(CurrentChord, FullChordSet, instrument);
        _screen.Instructions.Text =
            $"Which one of these is the <b>{ChordNames.GetPrintedName(CurrentChord)}</b> chord?";
        _isExpecting = true;
    }
}
