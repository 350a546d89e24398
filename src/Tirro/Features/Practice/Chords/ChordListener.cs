using Modules.Audio.Chords;
using Orvo.Core.Utility;
using Orvo.Music.Instrument;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Listens for the expected chord, and shows how much of it is heard. If it isn't accepted, or nothing can be
/// heard, it explains why, and offers to continue.</summary>
internal sealed class ChordListener : BasicBehaviour
{
    /// <summary>If at least this share of the chord is heard, the learner is told that it is nearly right.</summary>
    private const float NearlyCompleteness = 0.3f;
    private const float ButtonWidth = 60;

    private readonly MicrophonePermissionChecker _permission;
    private readonly PracticeHints _hints = new();
    private readonly StrumJudge _judge;
    private readonly InputLevelBar _levelBar = new();
    private readonly SceneObject _allowButton;
    private readonly SceneObject _tuneButton;
    private readonly SceneObject _nextButton;
    private Routine? _pause;

    /// <summary>The last state of the microphone that wasn't <see cref="MicrophoneState.Off"/>. It is off whenever
    /// nothing listens, such as between two chords.</summary>
    private MicrophoneState _microphoneState;
    private bool _isPaused;
    private bool _isExpecting;
    private bool _isWaitingForStart;
    private bool _isOutOfTune;
    private bool _isAccepted;

    /// <summary>The number of strums that had all notes, although the chord wasn't accepted.</summary>
    private int _completeStrums;
    private float _completeness;

    /// <param name="next">Skips the chord.</param>
    /// <param name="tune">Opens the tuner.</param>
    public ChordListener(Action next, Action tune)
    {
        Overlay = new() { Covered = { UpdateView }, Uncovered = { UpdateView } };
        _permission = new() { OnMicPermissionGranted = { UpdateView }, OnMicPermissionDenied = { UpdateView } };
        _allowButton = Buttons.Tertiary("Allow", _permission.OnOpenPlatformPressed, ButtonRect());
        _tuneButton = Buttons.Tertiary("Tune", tune, ButtonRect());
        _nextButton = Buttons.Tertiary("Next", next, ButtonRect());
        _judge = new(Evaluator) { StrumJudged = { ProcessStrum } };
        Evaluator.OnAcceptChord.AddListener(Accept);
        Evaluator.OnUpdateCompleteness.AddListener(ShowCompleteness);
        _levelBar.AddTo(new SceneObject("Listening")
        {
            Anchored.Bottom(InputLevelBar.Height, 24, PageFrame.Margin), new MaxFormWidth(), this, _permission,
            Evaluator,
            _judge, Overlay, new PageFooter(),
        }).Add(new SceneObject("Buttons")
        {
            Anchored.Right(8, 2 * ButtonWidth, Buttons.IconSize), new HorizontalGroup { Alignment = new(1, 0.5f) },
            _allowButton,
            _tuneButton, _nextButton,
        });

        static RectNode ButtonRect() => Anchored.Middle(ButtonWidth, Buttons.CardHeight);
    }

    public ChordAcceptanceEvaluator Evaluator { get; } = new() { Enabled = false };

    public OverlayWatcher Overlay { get; }

    /// <summary>Whether strings are plucked one by one. Strums aren't judged then.</summary>
    public bool WantsPlucks
    {
        get => Evaluator.AcceptsPlucks;
        set
        {
            Evaluator.AcceptsPlucks = value;
            Evaluator.AcceptsStrums = !value;
            _judge.Enabled = !value;
        }
    }

    /// <summary>Whether to ask the learner once a day if the ukulele is in tune.</summary>
    public bool AsksForTuning { get; init; }

    /// <summary>Whether the learner can be heard, as far as the microphone's state tells.</summary>
    public bool IsHearing => IsAllowed && _microphoneState is MicrophoneState.Open or MicrophoneState.Off;

    private static bool IsAllowed => MicPermission.MicrophonePermission == PermissionState.Granted;

    /// <summary>Asks the learner to start the exercise. Until then, no chord is expected.</summary>
    public void WaitForStart()
    {
        _isWaitingForStart = true;
        UpdateView();
    }

    /// <summary>Starts to listen for a chord.</summary>
    /// <param name="instrument">The fingerings of the chords.</param>
    /// <param name="chord">The expected chord.</param>
    /// <param name="otherChords">Chords that the learner may play by mistake.</param>
    public void Expect(IFretboardFingering instrument, string chord, IEnumerable<string> otherChords)
    {
        Evaluator.SetTargetPitches(instrument.PitchesOf(chord));
        _judge.Expect(instrument, chord, otherChords);
        _isExpecting = true;
        _isWaitingForStart = false;
        _isAccepted = false;
        _completeness = 0;
        _completeStrums = 0;
        _hints.Reset();
        if (AsksForTuning && IsHearing && TuningReminder.TryRemindToday())
            _hints.AskForTuning();
        else if (_isOutOfTune)
            _hints.SuggestTuning();
        UpdateView();
    }

    /// <summary>Stops listening until the next chord.</summary>
    public void StopListening()
    {
        Evaluator.ClearTargetPitches();
        _judge.Stop();
        _isExpecting = false;
        _hints.Reset();
        UpdateView();
    }

    /// <summary>Pauses listening while the application itself plays a chord.</summary>
    public void Pause(float seconds)
    {
        _pause?.Stop();
        _pause = StartRoutine(ListenLater());

        IEnumerator<Wait> ListenLater()
        {
            _isPaused = true;
            UpdateView();
            yield return Wait.Seconds(seconds);
            _isPaused = false;
            UpdateView();
        }
    }

    protected override void EnableStep()
    {
        Stage.Running.Microphone.Changed += UpdateView;
        UpdateView();
    }

    protected override void DisableStep() => Stage.Running.Microphone.Changed -= UpdateView;

    protected override void UpdateStep()
    {
        if (_isExpecting && Evaluator.Enabled && _hints.AddSilence(Stage.Running.Clock.Delta))
            UpdateView();
    }

    private void Accept()
    {
        _isAccepted = true;
        _isOutOfTune = _judge.IsOutOfTune();
    }

    /// <summary>Shows what was wrong with a strum. If the judge finds nothing wrong twice, the chord counts.</summary>
    private void ProcessStrum(StrumResult strum)
    {
        if (strum.Fault != StrumFault.None)
            _hints.Add(strum);
        else if (++_completeStrums > 1)
            Evaluator.OnAcceptChord.Raise();
        UpdateView();
    }

    private void UpdateView()
    {
        if (!ActiveAndEnabled)
            return;
        Evaluator.Enabled = IsAllowed && !_isPaused && !Overlay.IsCovered;
        if (Stage.Running.Microphone.State is not MicrophoneState.Off and var state)
            _microphoneState = state;
        var isHearing = IsHearing;
        _allowButton.Active = !IsAllowed;
        _tuneButton.Active = isHearing && _hints.OffersTuner;
        _nextButton.Active = !_isWaitingForStart && (!isHearing || _hints.OffersNext);
        var buttonCount = new[] { _allowButton, _tuneButton, _nextButton }.Count(static button => button.Active);
        _levelBar.Show(
            isHearing, isHearing && _hints.Text is null && !_nextButton.Active && !_isWaitingForStart,
            ButtonWidth * buttonCount);
        if (_isWaitingForStart && IsAllowed)
        {
            _levelBar.Message.Text = "Ready? Tap Start.";
        }
        else if (isHearing)
        {
            ShowCompleteness(_completeness);
        }
        else
        {
            _levelBar.Message.Text = !IsAllowed ? "The microphone is off."
                : _microphoneState == MicrophoneState.Missing
                    ? "No microphone found. Play, then tap Next."
                    : "The microphone is silent. Play, then tap Next.";
        }
    }

    private void ShowCompleteness(float completeness)
    {
        _completeness = completeness;
        if (!IsHearing || _isWaitingForStart)
            return;
        _levelBar.Bar.Progress = 100 * Math.Clamp(completeness, 0, 1);
        // A hint that comes with "Next" is about strums.
        var asksForTuning = _hints.OffersTuner && !_hints.OffersNext && completeness <= 0;
        // The praise stays until the next chord. Otherwise, muting the strings would bring up a hint.
        _levelBar.Message.Text = _isAccepted ? "That's it"
            : WantsPlucks && !asksForTuning ? "Pluck the strings one by one"
            : _hints.Text ?? (completeness < NearlyCompleteness
                ? "Strum, and let it ring" : "Nearly there, keep it ringing");
    }
}
