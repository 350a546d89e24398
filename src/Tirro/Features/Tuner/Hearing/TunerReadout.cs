using Modules.Audio.Tuner;
using Orvo.Music.Instrument;
using Tirro.Model;

namespace Tirro.Tuner;

/// <summary>Shows on the meter which note is heard, how far it is off, and what to do about it. Once a string is in
/// tune, the meter shows that for a moment, whatever is heard meanwhile.</summary>
internal sealed class TunerReadout(
    TunerMeter meter, TunerAdvice advice, NativeTunerLogic logic, Func<TunePageData> page,
    Func<TuningType, TunerInstrumentDefinition> definitionOf) : Behaviour
{
    /// <summary>How long nothing must be heard until the page says what to do next.</summary>
    private const float SilenceSeconds = 2;

    /// <summary>How long no tone is heard before the page asks about the microphone.</summary>
    private const float MaxUnheardSeconds = 20;

    /// <summary>Up to this offset a tone belongs to a string. Beyond it, the meter says "Too low" or "Too
    /// high".</summary>
    private const float HintSemitones = 0.5f;

    /// <summary>How long the meter at least shows that a string is in tune.</summary>
    private const float FreezeSeconds = 1;

    /// <summary>The smallest change of pitch that comes from turning a peg. A ringing string sinks by less.</summary>
    private const float TurnedSemitones = 0.15f;

    /// <summary>The offset, in semitones, from which on the learner may have plucked another string. Turning the peg
    /// until this one matches could break it.</summary>
    private const float FarSemitones = 3;

    /// <summary>Seconds for which a tuned string has to read off before the advice says so. Between two plucks, single
    /// frames can read any pitch.</summary>
    private const double MinOffPitchSeconds = 0.1;

    /// <summary>Seconds for which a tone has to sound before there is advice to turn a peg. What seems to be a string in
    /// a voice is shorter.</summary>
    private const double MinToneSeconds = 0.15;

    /// <summary>Seconds for which a far pitch has to be steady before there is advice about it. Voices change
    /// sooner.</summary>
    private const double MinFarSeconds = 0.3;

    /// <summary>The minimum confidence for advice about a pitch that may be another string's. After a strum, one of
    /// several strings stands out less.</summary>
    private const float MinOtherConfidence = 0.7f;

    /// <summary>Seconds for which a string that was in tune has to be off until it counts as untuned again.</summary>
    private const float MaxDetunedSeconds = 0.7f;

    /// <summary>The string that was tuned before this one. While it still rings, the page shows nothing about the next
    /// string.</summary>
    private readonly RingingString _previousString = new() { PitchToleranceSemitones = HintSemitones };

    /// <summary>The string that was found in tune. The page keeps saying so until the next pluck.</summary>
    private readonly RingingString _tunedString = new() { PitchToleranceSemitones = TurnedSemitones };

    /// <summary>The last pitch that was heard, as a MIDI note with a fraction.</summary>
    private float _pitch;

    /// <summary>Whether the meter keeps showing that a string is in tune.</summary>
    private bool _isFrozen;
    private double _freezeEnd;
    private double _lastReadingTime;

    /// <summary>How long the microphone has been open without a tone.</summary>
    private float _unheardSeconds;

    /// <summary>Whether the last reading was too low or too high.</summary>
    private bool _isOffPitch;

    /// <summary>The time since which the selected string has been off. Set again by every reading in tune, and when a
    /// tone begins.</summary>
    private double _offSince;

    /// <summary>The time at which the tone began.</summary>
    private double _toneStart;

    /// <summary>The far pitch that sounds now, as a MIDI note with a fraction; null if there is none.</summary>
    private float? _farPitch;

    /// <summary>The time since which <see cref="_farPitch"/> has been steady.</summary>
    private double _farSince;

    /// <summary>How long the string that was found in tune has sounded from another pluck.</summary>
    private float _replayedSeconds;
    private float _detunedSeconds;

    /// <summary>Raised with the index of a string that is in tune.</summary>
    public SceneEvent<int> StringInTune { get; } = new();

    /// <summary>Raised with the index of a string that was in tune, and has been off for a while.</summary>
    public SceneEvent<int> StringDetuned { get; } = new();

    private TunerMode Mode => page().Mode;

    private bool IsSilent => _lastReadingTime + SilenceSeconds < Stage.Running.Clock.Time;

    /// <summary>Prepares the meter and the advice for a mode.</summary>
    public void Begin(TunerMode mode)
    {
        _tunedString.End();
        if (_isFrozen)
            _freezeEnd = 0;
        var isByEar = mode == TunerMode.Reference;
        meter.Visualisation.Mode = isByEar ? TunerMeterState.Inactive : TunerMeterState.Active;
        if (!isByEar)
            meter.Visualisation.Range = mode == TunerMode.Automatic ? 2 : 0.5f;
        meter.Disc.Note.Show("");
        meter.Hints.Active = !isByEar;
        meter.Disc.Object.Active |= isByEar;
        advice.ShowInstruction(mode);
        _unheardSeconds = 0;
        advice.CannotHear = false;
        if (logic.HasSignal)
            BeginTone();
    }

    /// <summary>Resets the advice for the string that is selected now.</summary>
    public void ChangeString()
    {
        _tunedString.End();
        advice.ShowInstruction(Mode);
        if (!logic.HasSignal)
            return;
        if (!page().TunedStrings.Any(IsRinging))
        {
            BeginTone();
            return;
        }

        EndTone();
        _previousString.Begin(_pitch, logic.InputLevel);
    }

    /// <summary>Shows the meter, or why the microphone can't hear.</summary>
    public void ShowHearing(bool canHear)
    {
        meter.Visualisation.Mode = canHear ? TunerMeterState.Active : TunerMeterState.NeedsPermission;
        meter.Hints.Active = meter.Disc.Object.Active = canHear;
        advice.CannotHear = !canHear;
    }

    public void Subscribe()
    {
        logic.OnPitchDetected.AddListener(ShowPitch);
        logic.OnTuneOffsetChanged.AddListener(ShowOffset);
        logic.OnTuningStateChanged.AddListener(ShowInTune);
        logic.OnTuningBegan.AddListener(BeginTone);
        logic.OnTuningEnded.AddListener(EndTone);
    }

    public void Unsubscribe()
    {
        logic.OnPitchDetected.RemoveListener(ShowPitch);
        logic.OnTuneOffsetChanged.RemoveListener(ShowOffset);
        logic.OnTuningStateChanged.RemoveListener(ShowInTune);
        logic.OnTuningBegan.RemoveListener(BeginTone);
        logic.OnTuningEnded.RemoveListener(EndTone);
    }

    protected override void EnableStep() => Stage.Running.SoundDevicesChanged += UpdateReferenceAdvice;

    protected override void DisableStep() => Stage.Running.SoundDevicesChanged -= UpdateReferenceAdvice;

    protected override void UpdateStep()
    {
        var isDone = Mode == TunerMode.Automatic && page().TunedStrings.Contains(page().ActiveString);
        // Who plucks the next string before the page has left this one must not be told to turn this one.
        var staysInTune = _tunedString.IsHeard || isDone && FindStringAt(_pitch, page().ActiveString) is not null;
        _replayedSeconds = staysInTune ? 0 : _replayedSeconds + Stage.Running.Clock.Delta;
        var isReplayed = isDone ? _replayedSeconds > MinOffPitchSeconds : !staysInTune;
        if (_isFrozen && Stage.Running.Clock.Time > _freezeEnd && (isReplayed || IsSilent))
            EndFreeze();
        var hearsNothing = Stage.Running.Microphone.State == MicrophoneState.Open && !logic.HasSignal;
        _unheardSeconds = hearsNothing ? _unheardSeconds + Stage.Running.Clock.Delta : 0;
        if (!_isFrozen && IsSilent)
            ShowNextStep();
        var activeString = page().ActiveString;
        var isDetuned = Mode == TunerMode.Automatic && !_isFrozen && !_previousString.IsHeard && logic.HasSignal
            && page().TunedStrings.Contains(activeString) && Math.Abs(logic.TuningOffset) is > TurnedSemitones and < 1;
        _detunedSeconds = isDetuned ? _detunedSeconds + Stage.Running.Clock.Delta : 0;
        if (_detunedSeconds > MaxDetunedSeconds)
            StringDetuned.Raise(activeString);
    }

    /// <summary>Updates the advice for tuning by ear: a missing loudspeaker shows only when the page plays a
    /// string.</summary>
    private void UpdateReferenceAdvice()
    {
        if (Mode == TunerMode.Reference)
            advice.ShowInstruction(Mode);
    }

    /// <summary>Shows the name of the string to tune or, if there is none, of the note that is heard.</summary>
    private void ShowPitch(float pitch)
    {
        _pitch = pitch;
        _tunedString.Update(pitch, logic.InputLevel);
        if (_previousString.IsHeard)
        {
            _previousString.Update(pitch, logic.InputLevel);
            if (_previousString.IsHeard)
                return;
            BeginTone();
        }

        if (_isFrozen)
            return;
        var target = logic.TargetString;
        meter.Disc.Note.Show(NoteNames.Of(
            target >= 0 && target < TunerInstrumentDefinition.StringCount
                ? ChordService.PitchForTunerString(target)
                : (int)MathF.Round(pitch)));
    }

    private void ShowOffset(float offset)
    {
        if (_previousString.IsHeard)
            return;
        var isAutomatic = Mode == TunerMode.Automatic;
        if (!_isFrozen)
            ShowHints(offset);
        if (!_isFrozen && isAutomatic)
        {
            Advise(
                Math.Abs(offset) < logic.TuningErrorThreshold ? 0 : offset,
                page().TunedStrings.Contains(page().ActiveString));
        }

        _lastReadingTime = Stage.Running.Clock.Time;
        meter.Visualisation.ActiveLedIndex = _isFrozen && isAutomatic ? 0 : offset;
    }

    private void ShowHints(float offset)
    {
        meter.TooLow.Show(offset < -HintSemitones);
        meter.TooHigh.Show(offset > HintSemitones);
    }

    /// <summary>Shows a tone that has just begun, or that now belongs to the selected string.</summary>
    private void BeginTone()
    {
        _previousString.End();
        if (_unheardSeconds > MaxUnheardSeconds)
            advice.ShowInstruction(Mode);
        _toneStart = _offSince = Stage.Running.Clock.Time;
        _farPitch = null;
        meter.Visualisation.OnTuningBegan();
        if (!_isFrozen)
            ShowFrame(logic.InTune);
    }

    private void EndTone()
    {
        meter.Visualisation.OnTuningEnded();
        if (!_isFrozen)
            ClearNote();
    }

    /// <summary>Clears the disc, unless it names a string that the page itself plays.</summary>
    private void ClearNote()
    {
        if (Mode != TunerMode.Reference)
            meter.Disc.Note.Show("");
    }

    private void ShowInTune(bool inTune)
    {
        if (!inTune)
        {
            if (!_isFrozen)
                ShowFrame(false);
            return;
        }

        ShowHints(0);
        ShowFrame(true);
        var active = page().ActiveString;
        if (active < 0)
            return;
        _isFrozen = true;
        _freezeEnd = Stage.Running.Clock.Time + FreezeSeconds;
        _tunedString.Begin(_pitch, logic.InputLevel);
        StringInTune.Raise(active);
        if (Mode == TunerMode.Automatic)
            Advise(0, isDone: true);
    }

    private void Advise(float offset, bool isDone)
    {
        _isOffPitch = offset != 0;
        var activeString = page().ActiveString;
        if (activeString < 0)
            return;
        var pitch = ChordService.PitchForTunerString(activeString) + offset;
        var heardString = FindStringAt(pitch, except: activeString);
        var isFar = Math.Abs(offset) > FarSemitones;
        var isOtherString = heardString is not null || isFar;
        var now = Stage.Running.Clock.Time;
        if (!_isOffPitch || isOtherString)
            _offSince = now;
        if (isFar && !IsSteadilyFar(pitch))
            return;
        if (!isFar)
            _farPitch = null;
        if (_isOffPitch && now - _toneStart < MinToneSeconds)
            return;
        if (isOtherString && logic.Confidence < MinOtherConfidence)
            return;
        // Once this string is done, the learner may already pluck the next one, and must not be told to turn this one.
        var isThisString = !isDone || !isOtherString;
        var isSteady = !isDone || !_isOffPitch || now - _offSince > MinOffPitchSeconds;
        var chosenTuning = CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning;
        if (isFar && heardString is null && FindTuningWith(activeString, pitch, chosenTuning) is { } tuning)
            advice.SuggestTuning(chosenTuning, tuning);
        else if (isThisString && isSteady)
            advice.ShowTurn(TunerInstrumentDefinition.StringLabel[activeString], offset, isDone, isFar, heardString);
    }

    private bool IsSteadilyFar(float pitch)
    {
        var now = Stage.Running.Clock.Time;
        if (_farPitch is not { } farPitch || Math.Abs(pitch - farPitch) > HintSemitones)
            (_farPitch, _farSince) = (pitch, now);
        return now - _farSince > MinFarSeconds;
    }

    /// <summary>Returns the tuning in which the string has this pitch, or null. The learner may have chosen the wrong
    /// one: a low and a high G are an octave apart, and all strings of a baritone are lower. A tuning in which the
    /// strings that are in tune already have other pitches can't be meant.</summary>
    private TuningType? FindTuningWith(int index, float pitch, TuningType chosenTuning)
    {
        TuningType[] candidates = chosenTuning switch
        {
            TuningType.Baritone => [TuningType.Standard],
            TuningType.D => [TuningType.Baritone],
            _ => [TuningType.Standard, TuningType.LowG, TuningType.Baritone],
        };
        foreach (var candidate in candidates)
        {
            var pitches = definitionOf(candidate).StringPitches;
            if (Math.Abs(pitches[^(index + 1)] - pitch) < 1 && page().TunedStrings.All(
                tuned => pitches[^(tuned + 1)] == ChordService.PitchForTunerString(tuned)))
            {
                return candidate;
            }
        }

        return null;
    }

    private static string? FindStringAt(float pitch, int except)
    {
        for (var i = 0; i < TunerInstrumentDefinition.StringCount; i++)
        {
            if (i != except && IsAt(i, pitch))
                return TunerInstrumentDefinition.StringLabel[i];
        }

        return null;
    }

    private static bool IsAt(int index, float pitch) =>
        Math.Abs(ChordService.PitchForTunerString(index) - pitch) < HintSemitones;

    private bool IsRinging(int index) => index != page().ActiveString && IsAt(index, _pitch);

    /// <summary>Shows what to do next, after nothing was heard for a while.</summary>
    private void ShowNextStep()
    {
        ShowHints(0);
        if (Mode == TunerMode.Reference)
            return;
        if (page().TunedStrings.Count < TunerInstrumentDefinition.StringCount)
            advice.ShowInstruction(Mode, isUnheard: _unheardSeconds > MaxUnheardSeconds);
        else if (Mode == TunerMode.Automatic && !_isOffPitch)
            advice.ShowAllInTune();
    }

    private void EndFreeze()
    {
        _isFrozen = false;
        ClearNote();
        ShowFrame(logic.InTune);
    }

    private void ShowFrame(bool inTune)
    {
        // A needle that fades away still tells how the last tone was.
        if (inTune || (logic.HasSignal && !_previousString.IsHeard))
            meter.Visualisation.SetLedColor(ColorStyler.GetColor(inTune ? "tuner-in-tune" : "tuner-off"));
        meter.Disc.Note.ShowFrame(inTune);
    }
}
