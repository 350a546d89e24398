using Orvo.Music.Instrument;
using Tirro.Learning;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Leads through an exercise with chords, one after the other, up to its end.</summary>
internal sealed class ChordPracticeViewContent : ChordPracticeLink.Content
{
    private const float DelayBetweenChords = 1.5f, DelayOfChange = 0.5f, DelayBetweenQuestions = 1;

    /// <summary>Lets the sound of a chord fade that the application itself has played.</summary>
    private const float DeafTime = 1.5f, ShortDeafTime = 0.1f;

    private static readonly string[] Ones =
        ["zero", "one", "two", "three", "four", "five", "six", "seven", "eight", "nine", "ten"];

    private readonly ChordPracticeScreen _screen;
    private readonly PracticeEars _ears;
    private readonly PageTutorial _tutorial;
    private IReadOnlyList<IReadOnlyList<string>> _chordList = [];
    private IStringInstrumentDefinition? _stringInstrumentDefinition;
    private int _currentChordBlockIndex, _currentChordIndex;
    private Routine? _next;

    /// <summary>The present chord is wanted. Between two of them nothing counts, and after the last one.</summary>
    private bool _isExpecting;

    public ChordPracticeViewContent(ExerciseTypes exerciseType)
    {
        ExerciseType = exerciseType;
        _ears = new(CompleteChord);
        _screen = new(exerciseType, CompleteChord, DisableChordTracking, () => _tutorial?.Explain());
        _tutorial = ChordPracticeTutorial.Build(exerciseType, _screen);
        if (_screen.Minute is { } minute)
        {
            minute.OnStart.AddListener(() => SetNextChord(0));
            minute.OnComplete.AddListener(CompletePractice);
            _ears.Cover.Covered.AddListener(minute.PauseStrumming);
            _ears.Cover.Uncovered.AddListener(minute.ContinueStrumming);
        }

        _ears.Evaluator.OnUpdateCompleteness.AddListener(SetDetectionCompleteness);
        _ = new SceneObject("Content")
        {
            RectNode.Fill(), this, new SleepBlocker(), PageFrame.Ground(), _screen.Object, _screen.Nothing,
            _tutorial.Object,
        };
        if (exerciseType != ExerciseTypes.ChordQuiz)
            _screen.Task.Add(_ears.Object);
    }

    public enum ExerciseTypes
    {
        ChordPractice,
        ChordMinute,
        ChordQuiz,
    }

    public enum ChordEventType
    {
        CorrectChord,
        PracticeDone,
    }

    public ExerciseTypes ExerciseType { get; }

    /// <summary>Seconds before the end screen.</summary>
    public float CompletionDelay { get; init; } = 0.3f;

    /// <summary>What wrong answers are drawn from.</summary>
    public IReadOnlyList<string> FullChordSet { get; init; } = OfferedChords.Beginner;

    /// <summary>With the chord that was played.</summary>
    public SceneEvent<ChordEventType, string> OnChordEvent { get; } = new();

    /// <summary>Raised when the wanted chord is heard.</summary>
    public SceneEvent OnAcceptChord => _ears.Evaluator.OnAcceptChord;

    public string CurrentChord => _chordList[_currentChordBlockIndex][_currentChordIndex];

    /// <summary>From its beginning.</summary>
    public void ResetChordPractice() => SetContent(Value.ChordPractice.Chords, Value.InstrumentDefinition);

    public void SetNextChord(float delay) => Continue(SetNextChordCrt(delay));

    /// <summary>The chord was heard, or recognised.</summary>
    public void CompleteChord()
    {
        if (!_isExpecting)
            return;
        _isExpecting = false;
        _ears.Evaluator.ClearTargetPitches();
        OnChordEvent.Raise(ChordEventType.CorrectChord, CurrentChord);
        switch (ExerciseType)
        {
            case ExerciseTypes.ChordMinute:
                _screen.Items[_currentChordIndex].CompleteChord();
                _currentChordIndex = 1 - _currentChordIndex;
                _screen.Items[_currentChordIndex].ResetAnim();
                SetNextChord(DelayOfChange);
                return;
            case ExerciseTypes.ChordPractice:
                _screen.Items[0].CompleteChord();
                break;
        }

        GoOn();
    }

    public void CompletePractice()
    {
        _isExpecting = false;
        _ears.Evaluator.ClearTargetPitches();
        if (ExerciseType != ExerciseTypes.ChordQuiz)
            OnChordEvent.Raise(ChordEventType.PracticeDone, CurrentChord);
        _screen.Instructions.Text = "";
        Continue(DelayedCompletion(ChordPracticeEnding.Of(ExerciseType, _chordList)));
    }

    public void SetDetectionCompleteness(float completeness)
    {
        if (_isExpecting)
            _screen.Items[ExerciseType == ExerciseTypes.ChordMinute ? _currentChordIndex : 0]
                .SetCompletenessAnim(completeness);
    }

    public void DisableChordTrackingShort() => _ears.Pause(ShortDeafTime);

    public void DisableChordTracking() => _ears.Pause(DeafTime);

    protected override void StartStep()
    {
        base.StartStep();
        _tutorial.Begin();
    }

    protected override void ModelDidUpdate(ChordPracticeViewModel newValue)
    {
        SetContent(newValue.ChordPractice.Chords, newValue.InstrumentDefinition);
        base.ModelDidUpdate(newValue);
    }

    protected override void UpdateStep()
    {
        if (CompilerDirectives.DEVELOPMENT_BUILD && Stage.Running.Keys.IsPressed(Key.F4))
            CompleteChord();
    }

    /// <summary>Links may name anything. What this instrument can't play is left out.</summary>
    private void SetContent(IReadOnlyList<IReadOnlyList<string>> blocks, IStringInstrumentDefinition? table)
    {
        if (table is null || blocks.Count == 0 && _chordList.Count > 0)
            return;
        _next?.Stop();
        _isExpecting = false;
        _ears.Evaluator.ClearTargetPitches();
        _ears.Evaluator.ListenTo(table);
        (_stringInstrumentDefinition, _currentChordBlockIndex, _currentChordIndex) = (table, 0, 0);
        var known = table.Chords.Where(chord => table.PitchesOf(chord).Any()).ToHashSet();
        _chordList =
            [.. blocks.Select(block => block.Where(known.Contains).ToArray()).Where(static block => block.Length > 0)];
        _screen.Nothing.Active = _chordList.Count == 0
            || ExerciseType == ExerciseTypes.ChordMinute && _chordList[0].Count < 2;
        if (!_screen.Nothing.Active)
            Begin(table);
    }

    private void Begin(IStringInstrumentDefinition table)
    {
        _screen.ShowInstructions();
        _screen.ProgressBar.Setup(_chordList);
        switch (ExerciseType)
        {
            case ExerciseTypes.ChordPractice:
                _screen.Items[0].SetContent(_chordList[0], table);
                SetNextChord(0);
                break;
            case ExerciseTypes.ChordMinute:
                _screen.Items[0].SetContent([CurrentChord], table);
                _screen.Items[1].SetContent([_chordList[0][1]], table);
                _screen.Instructions.Text =
                    $"Let's change between {CurrentChord} and {_chordList[0][1]} for one minute!";
                _screen.Minute?.Reset();
                break;
            case ExerciseTypes.ChordQuiz:
                CreateChordQuiz(table);
                break;
            default:
                throw new InvalidOperationException($"There is no exercise {ExerciseType}.");
        }
    }

    /// <summary>Only one thing comes next.</summary>
    private void Continue(IEnumerator<Wait> steps)
    {
        _next?.Stop();
        _next = StartRoutine(steps);
    }

    /// <summary>To the next chord, to the next group, or to the end.</summary>
    private void GoOn()
    {
        var isQuiz = ExerciseType == ExerciseTypes.ChordQuiz;
        if (_currentChordIndex < _chordList[_currentChordBlockIndex].Count - 1)
        {
            _currentChordIndex++;
            Continue(isQuiz ? SetNextChordQuiz() : SetNextChordCrt(DelayBetweenChords));
        }
        else if (!isQuiz && _currentChordBlockIndex < _chordList.Count - 1)
        {
            (_currentChordIndex, _currentChordBlockIndex) = (0, _currentChordBlockIndex + 1);
            Continue(SetNextBlock());
        }
        else
        {
            _screen.ProgressBar.SetSteps(_currentChordBlockIndex + 1, 0);
            CompletePractice();
            return;
        }

        _screen.ProgressBar.SetSteps(_currentChordBlockIndex, _currentChordIndex);
    }

    private IEnumerator<Wait> SetNextChordCrt(float delay)
    {
        if (ExerciseType == ExerciseTypes.ChordPractice && delay > 0)
            _screen.Instructions.Text = "Good! Now mute the strings.";
        yield return Wait.Seconds(delay);
        if (ExerciseType == ExerciseTypes.ChordMinute)
        {
            _screen.Items[_currentChordIndex].DoScaleAnim(true);
        }
        else
        {
            var block = _chordList[_currentChordBlockIndex];
            var isRepeated = block.Count < Ones.Length && block.All(chord => chord == CurrentChord);
            var times = isRepeated ? $" {Ones[block.Count]} times" : "";
            _screen.Instructions.Text = $"Let's play <b>{CurrentChord}</b>{times}!";
            _screen.Items[0].SetNextChord(_currentChordIndex);
        }

        SetTargetChord();
    }

    private IEnumerator<Wait> SetNextBlock()
    {
        _screen.ShowTip();
        yield return Wait.Seconds(DelayBetweenChords);
        if (_stringInstrumentDefinition is { } table)
            _screen.Items[0].SetContent(_chordList[_currentChordBlockIndex], table);
        _screen.ShowInstructions();
        _screen.Instructions.Text = "Now let's mix it up with more chords. This helps you learn chord changes!";
        SetTargetChord();
    }

    private IEnumerator<Wait> SetNextChordQuiz()
    {
        yield return Wait.Seconds(DelayBetweenQuestions);
        if (_stringInstrumentDefinition is { } table)
            CreateChordQuiz(table);
    }

    private IEnumerator<Wait> DelayedCompletion(EndScreenConfig ending)
    {
        yield return Wait.Seconds(CompletionDelay);
        StreakManager.ShowEndScreenPopup(
            ending, RouterSingleton.CurrentUrl, SceneData.OnChordContentCompleted.Raise, _ => ResetChordPractice())
            .LogErrors();
    }

    private void SetTargetChord()
    {
        _isExpecting = true;
        if (_stringInstrumentDefinition is { } table)
            _ears.Evaluator.SetTargetPitches(table.PitchesOf(CurrentChord));
    }

    private void CreateChordQuiz(IStringInstrumentDefinition table)
    {
        var dice = Stage.Running.Dice;
        var correct = dice.Whole(0, _screen.Items.Count);
        List<string> answers =
        [
            .. FullChordSet.Where(chord => chord != CurrentChord && table.Chords.Contains(chord)).Distinct()
                .OrderBy(_ => dice.Fraction).Take(_screen.Items.Count - 1),
        ];
        answers.Insert(correct, CurrentChord);
        for (var i = 0; i < answers.Count; i++)
            _screen.Items[i].SetContent([answers[i]], table);
        _screen.Quiz?.SetupQuizState(correct, [.. answers]);
        _screen.Instructions.Text = $"Which one of these is the  <b>{CurrentChord}</b> chord?";
        _isExpecting = true;
    }
}
