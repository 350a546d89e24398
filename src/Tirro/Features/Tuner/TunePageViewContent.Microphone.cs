/*
 * Starts and stops the microphone part of the tuner and turns what it reports into what the page
 * shows. AskForMicrophone leads, directly or through the permission callbacks, to StartMicrophone,
 * which wakes the tuner logic and adds the listeners that StopMicrophone removes again. Those
 * listeners show note, offset and success. A string in tune is written to the page state and
 * begins a short freeze, in which later readings leave note and hints alone until EndFreeze
 * catches up.
 */
using Modules.Audio.Tuner;
using Orvo.Core.Utility;
using Tirro.Shell;

namespace Tirro.Tune;

/// What the page makes of what it hears.
public sealed partial class TunePageViewContent
{
    /// <summary>
    /// Handed to the tuner logic; the freeze of the page itself lasts AnimationFreezeDuration.
    /// </summary>
    private const float LogicFreeze = 0.2f;

    /// <summary>
    /// Set while StartMicrophone waits for its frames, so that a second grant does not start it
    /// again.
    /// </summary>
    private Routine? _starting;
    /// <summary>
    /// True exactly while the listeners on the tuner logic are registered.
    /// </summary>
    private bool _micActivated;

    /// <summary>
    /// Comes from the permission callback and from AskForMicrophone, so it may be called
    /// repeatedly; without the checks the listeners would be added twice. By ear nothing is
    /// started: ApplyMode asks again when that mode is left.
    /// </summary>
    public void OnMicPermissionGranted()
    {
        if (!_micActivated && _starting is null && Mode != TunerMode.Reference)
            _starting = StartRoutine(StartMicrophone());
    }

    public void OnMicPermissionDenied() => StopMicrophone(isDestroyed: false);

    /// Asks again after a refusal.
    public void AllowMicrophone() => PermissionChecker.OnOpenPlatformPressed();

    private void AskForMicrophone()
    {
        switch (MicPermission.MicrophonePermission)
        {
            // The answer arrives later, through OnMicPermissionGranted or OnMicPermissionDenied.
            case PermissionState.NotRequested:
                ShowNeedsPermission();
                PermissionChecker.RequestMicrophone();
                break;
            case PermissionState.Granted:
                OnMicPermissionGranted();
                break;
            default:
                ShowNeedsPermission();
                break;
        }
    }

    /// <summary>
    /// Changes what is seen and leaves the tuner logic running, so ShowMicrophone can undo it when
    /// the microphone returns.
    /// </summary>
    private void ShowNeedsPermission()
    {
        TunerVisualisation.Mode = TunerMeterState.NeedsPermission;
        HintText.IsDeaf = true;
        HiLowParent.Active = false;
        DogHouse.Active = false;
    }

    /// It may be pulled out, taken by another program or forbidden at any time, and come back.
    private void ShowMicrophone()
    {
        // Before the start there is nothing to restore, and by ear ApplyMode has set the meter
        // itself.
        if (!_micActivated || Mode == TunerMode.Reference)
            return;
        if (Stage.Running.Microphone.State is not (MicrophoneState.Open or MicrophoneState.Off))
        {
            ShowNeedsPermission();
            return;
        }

        TunerVisualisation.Mode = TunerMeterState.Active;
        HiLowParent.Active = DogHouse.Active = true;
        HintText.IsDeaf = false;
    }

    private IEnumerator<Wait> StartMicrophone()
    {
        // Activates the object, gives it two frames, and only then enters the logic and listens to
        // it.
        TunerVisualisation.Mode = TunerMeterState.Active;
        TunerLogic.Object.Active = true;
        TunerLogic.InTuneFreezeDuration = LogicFreeze;
        yield return Wait.NextFrame;
        yield return Wait.NextFrame;
        TunerLogic.Enter();
        TunerLogic.OnPitchDetected.AddListener(ShowPitch);
        TunerLogic.OnTargetStringChanged.AddListener(FollowLogic);
        TunerLogic.OnTuneOffsetChanged.AddListener(ShowOffset);
        TunerLogic.OnTuningStateChanged.AddListener(ShowInTune);
        TunerLogic.OnTuningBegan.AddListener(TunerVisualisation.OnTuningBegan);
        TunerLogic.OnTuningEnded.AddListener(EndTone);
        // String and mode are read after the wait, so a choice made during those frames counts.
        TunerLogic.TargetString = ActiveString;
        TunerLogic.AudioInputActive = Mode != TunerMode.Reference;
        (_micActivated, _starting) = (true, null);
        // After the flag is set, since ShowMicrophone returns at once while it is false.
        ShowMicrophone();
        OnMicEnabled.Raise();
    }

    private void StopMicrophone(bool isDestroyed)
    {
        // A start that is still waiting must not add its listeners after the stop.
        _starting?.Stop();
        _starting = null;
        if (_micActivated)
        {
            TunerLogic.OnPitchDetected.RemoveListener(ShowPitch);
            TunerLogic.OnTargetStringChanged.RemoveListener(FollowLogic);
            TunerLogic.OnTuneOffsetChanged.RemoveListener(ShowOffset);
            TunerLogic.OnTuningStateChanged.RemoveListener(ShowInTune);
            TunerLogic.OnTuningBegan.RemoveListener(TunerVisualisation.OnTuningBegan);
            TunerLogic.OnTuningEnded.RemoveListener(EndTone);
        }

        _micActivated = false;
        // When the page is being destroyed, the listeners are all that is given back; the other
        // objects are left alone.
        if (isDestroyed)
            return;
        TunerLogic.Object.Active = false;
        if (Mode == TunerMode.Reference)
            TunerVisualisation.Mode = TunerMeterState.Inactive;
        else
            ShowNeedsPermission();
    }

    /// While a string is meant, its name stands there and not that of the tone.
    private void ShowPitch(float pitch)
    {
        if (_animationFreeze)
            return;
        // With no string meant the target is outside the range, and the pitch is rounded to the
        // nearest note: 60.4 gives 60, 60.6 gives 61.
        var target = TunerLogic.TargetString;
        NoteName.Show(NoteNames.Of(
            target >= 0 && target < TunerInstrumentDefinition.StringCount
                ? ChordService.PitchForTunerString(target)
                : (int)MathF.Round(pitch)));
    }

    private void ShowOffset(float offset)
    {
        if (!_animationFreeze)
            ShowHints(offset);
        if (!_animationFreeze && Mode == TunerMode.Automatic)
            Advise(
                Math.Abs(offset) < TunerLogic.TuningErrorThreshold ? 0 : offset,
                Page.Value.TunedStrings.Contains(ActiveString));
        // Noted during a freeze too, so that the silence UpdateStep measures counts from the last
        // reading.
        _tunerUpdateTime = Stage.Running.Clock.Time;
        TunerVisualisation.ActiveLedIndex = _animationFreeze && Mode == TunerMode.Automatic ? 0 : offset;
    }

    private void ShowHints(float offset)
    {
        // With 0.5 as the limit, -0.6 shows "too low", 0.6 "too high", and -0.5 to 0.5 neither; 0
        // therefore clears both.
        TooLowText.Show(offset < -HintOffset);
        TooHighText.Show(offset > HintOffset);
    }

    private void EndTone()
    {
        TunerVisualisation.OnTuningEnded();
        if (!_animationFreeze)
            ForgetNote();
    }

    /// By ear the disc names what the page itself plays.
    private void ForgetNote()
    {
        if (Mode != TunerMode.Reference)
            NoteName.Show("");
    }

    private void ShowInTune(bool inTune)
    {
        if (!inTune)
        {
            // During a freeze the frame stays; EndFreeze then takes the state of that moment.
            if (!_animationFreeze)
                ShowFrame(false);
            return;
        }

        ShowHints(0);
        ShowFrame(true);
        var active = ActiveString;
        // In chromatic mode there may be no string, and then the frame is all that is shown.
        if (active < 0)
            return;
        _animationFreeze = true;
        _animationFreezeTime = Stage.Running.Clock.Time + AnimationFreezeDuration;
        // In the order of tuning and without repeats: [0, 2] and string 1 give [0, 2, 1], while
        // string 2 leaves [0, 2]. The swap lets ShowTuned and CheckCompletion follow.
        int[] tuned = [.. Page.Value.TunedStrings.Append(active).Distinct()];
        Page.Swap(page => page with { TunedStrings = tuned });
        if (Mode == TunerMode.Automatic && FirstUntuned(tuned) is >= 0 and var next)
            StartRoutine(Advance(active, next));
        InTunePlayer.Play();
        if (Mode == TunerMode.Automatic)
            Advise(0, isDone: true);
    }

    private void Advise(float offset, bool isDone) =>
        HintText.Turn(TunerInstrumentDefinition.StringLabel.ElementAtOrDefault(ActiveString) ?? "", offset, isDone);

    /// Nobody has played for a while.
    private void Rest()
    {
        // UpdateStep comes here in every frame while the silence lasts, so this must bear
        // repeating.
        ShowHints(0);
        if (Mode != TunerMode.Automatic)
            return;
        if (FirstUntuned(Page.Value.TunedStrings) < 0)
            HintText.Finish();
        else
            HintText.Begin(Mode);
    }

    /// A string that the learner picks meanwhile stays.
    private IEnumerator<Wait> Advance(int expected, int next)
    {
        // Tells the next ShowStrings to leave out the hint at the peg.
        _selectorCanSlide = true;
        yield return Wait.Seconds(AutoAdvanceDelay);
        if (ActiveString == expected)
            SetActiveString(next);
    }

    private void EndFreeze()
    {
        // Makes up for what was ignored during the freeze: the name goes, and the frame follows
        // the logic again.
        _animationFreeze = false;
        ForgetNote();
        ShowFrame(TunerLogic.InTune);
    }

    private void ShowFrame(bool inTune)
    {
        TunerVisualisation.SetLedColor(Orvo.UI.ColorStyler.GetColor(inTune ? "tuner-in-tune" : "tuner-off"));
        NoteName.ShowFrame(inTune);
    }
}
