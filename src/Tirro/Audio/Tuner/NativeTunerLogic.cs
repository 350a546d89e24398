namespace Modules.Audio.Tuner;

/// <summary>Converts the tuner's readings to what a page shows: the string, how far it is off, and whether it is in
/// tune.</summary>
public sealed class NativeTunerLogic : TunerLogicBase
{
    /// <summary>The energy at which the input level is 1.</summary>
    private const float FullInputLevel = 100000;
    private const float NearStringSemitones = 0.5f;

    /// <summary>The distance from the string, in semitones, from which on a pitch without a fundamental isn't a
    /// string.</summary>
    private const float FarSemitones = 2.5f;

    private const float MinConfidenceChange = 0.01f;

    private readonly Action<TunerDataPoint> _receive;
    private double _tunerFreezeUntil;

    /// <summary>Whether a reading was ignored, because a string had just been tuned.</summary>
    private bool _hasMissedPoint;
    private float _inTuneSeconds;
    private int _targetString;
    private float _tuningOffset = float.MaxValue;
    private bool _isInTune;
    private bool _hasSignal;
    private float _confidenceTarget;
    private float _confidence = -1;

    public NativeTunerLogic() => _receive = ReceiveTuningDatapoint;

    public required NativeTuner Engine { get; init; }

    /// <summary>How far from its pitch a string counts as in tune, in semitones.</summary>
    public float TuningErrorThreshold { get; init; } = 0.04f;

    /// <summary>Whether to select the nearest string even if it is far away.</summary>
    public bool SelectNearestString { get; set; }

    /// <summary>A tone with no more than this share of the sound's energy is ignored.</summary>
    public float NoConfidence { get; init; } = 0.3f;

    /// <summary>The share of the sound's energy that a new tone needs.</summary>
    public float OnsetConfidence { get; init; } = 0.5f;

    /// <summary>The share of the sound's energy at which the confidence is 1.</summary>
    public float FullConfidence { get; init; } = 1;

    /// <summary>The seconds for which a string has to stay in tune.</summary>
    public float InTuneAveragingTime { get; init; } = 0.5f;

    public override float InTuneFreezeDuration { get; set; }

    public override StringSelection StringSelectionMode { get; set; }

    public override int TargetString
    {
        get => _targetString;
        set
        {
            if (value == _targetString)
                return;
            _targetString = value;
            if (StringSelectionMode == StringSelection.Manual)
                OnTargetStringChangedManual.Raise(value);
            OnTargetStringChanged.Raise(value);
            _inTuneSeconds = 0;
        }
    }

    public override bool AudioInputActive
    {
        get => Engine.ActiveAndEnabled;
        set => Engine.Enabled = value;
    }

    /// <summary>The progress towards being in tune, from 0 to 2. At 1 the string is in tune.</summary>
    public float InTuneValue => _inTuneSeconds / InTuneAveragingTime;

    /// <summary>The loudness of the sound, from 0 to 1.</summary>
    public float InputLevel { get; private set; }

    /// <summary>How far the sound is above the string's pitch, in semitones; negative if it is below.</summary>
    public float TuningOffset
    {
        get => _tuningOffset;
        private set
        {
            if (_tuningOffset == value || float.IsNaN(value))
                return;
            _tuningOffset = value;
            OnTuneOffsetChanged.Raise(value);
        }
    }

    public bool HasSignal
    {
        get => _hasSignal;
        private set
        {
            if (_hasSignal == value)
                return;
            _hasSignal = value;
            (value ? OnTuningBegan : OnTuningEnded).Raise();
        }
    }

    public bool InTune
    {
        get => _isInTune;
        private set
        {
            if (_isInTune == value)
                return;
            _isInTune = value;
            if (value)
                _tunerFreezeUntil = Stage.Running.Clock.UnscaledTime + InTuneFreezeDuration;
            OnTuningStateChanged.Raise(value);
        }
    }

    /// <summary>How clearly a tone stands out from other sounds, from 0 to 1. It is -1 at first.</summary>
    public float Confidence
    {
        get => _confidence;
        private set
        {
            if (Math.Abs(value - _confidence) <= MinConfidenceChange)
                return;
            _confidence = value;
            OnPitchConfidenceChanged.Raise(value);
        }
    }

    private bool IsFrozen => Stage.Running.Clock.UnscaledTime < _tunerFreezeUntil;

    public override void Enter() { }

    public override void SetPitchRange(int min, int max)
    {
        Engine.LowNote = min;
        Engine.HighNote = max;
    }

    public static int PitchForStringIndex(int index) => ChordService.PitchForTunerString(index);

    protected override void EnableStep()
    {
        base.EnableStep();
        Engine.Output.Subscribe(_receive, ObservableSubscription.Hot);
    }

    protected override void DisableStep()
    {
        Engine.Output.Unsubscribe(_receive);
        base.DisableStep();
    }

    protected override void UpdateStep()
    {
        // The tone may have ended meanwhile, which is reported only once.
        if (_hasMissedPoint && !IsFrozen)
            ReceiveTuningDatapoint(Engine.Output.Value);
        var seconds = Stage.Running.Clock.UnscaledDelta;
        var isNear = _hasSignal && Math.Abs(_tuningOffset) < TuningErrorThreshold;
        _inTuneSeconds = Math.Clamp(_inTuneSeconds + (isNear ? seconds : -seconds), 0, 2 * InTuneAveragingTime);
        // After a tone, the confidence falls to a tenth in half a second.
        Confidence = Math.Max(_confidence * MathF.Pow(0.1f, seconds / 0.5f), _confidenceTarget);
        InTune = _inTuneSeconds > InTuneAveragingTime;
    }

    private void ReceiveTuningDatapoint(TunerDataPoint point)
    {
        _hasMissedPoint = IsFrozen;
        if (_hasMissedPoint)
            return;
        InputLevel = Math.Clamp(point.TotalEnergy / FullInputLevel, 0, 1);
        OnInputLevelChanged.Raise(InputLevel);
        var share = point.TotalEnergy > 0 ? point.WinnerEnergy / point.TotalEnergy : 0;
        _confidenceTarget = Math.Clamp((share - NoConfidence) / (FullConfidence - NoConfidence), 0, 1);
        if (point.WinnerPitch <= 0 || share <= (_hasSignal ? NoConfidence : OnsetConfidence)
            || IsSeveralStrings(point.WinnerPitch))
        {
            HasSignal = false;
            // Without an event, so that the page keeps the last offset.
            _tuningOffset = 0;
            return;
        }

        HasSignal = true;
        OnPitchDetected.Raise(point.WinnerPitch);
        UpdateTuningOffset(point.WinnerPitch);
    }

    /// <summary>Whether the pitch comes from several strings at once. Together they sound like a much lower one, which
    /// the learner would be told to tighten.</summary>
    private bool IsSeveralStrings(float pitch)
    {
        var target = StringSelectionMode == StringSelection.Automatic ? NearestString(pitch) : TargetString;
        return target >= 0 && pitch < PitchForStringIndex(target) - FarSemitones
            // With a small microphone, another string may lack its fundamental.
            && Math.Abs(pitch - PitchForStringIndex(NearestString(pitch))) > NearStringSemitones
            && Engine.LacksFundamental;
    }

    private void UpdateTuningOffset(float pitch)
    {
        if (StringSelectionMode == StringSelection.Automatic)
        {
            var nearest = NearestString(pitch);
            var isNear = SelectNearestString || Math.Abs(PitchForStringIndex(nearest) - pitch) <= NearStringSemitones;
            TargetString = isNear ? nearest : -1;
        }

        // Without a string, the nearest note is the target.
        TuningOffset = pitch - (TargetString < 0 ? MathF.Round(pitch) : PitchForStringIndex(TargetString));
    }

    private static int NearestString(float pitch)
    {
        var nearest = 0;
        for (var i = 1; i < ChordService.StringCount; i++)
        {
            if (Math.Abs(PitchForStringIndex(i) - pitch) < Math.Abs(PitchForStringIndex(nearest) - pitch))
                nearest = i;
        }

        return nearest;
    }
}
