using global::Cairnel;

namespace Modules.Audio.Tuner;

using Orvo.Core;

/// <summary>A reading of the tuner.</summary>
/// <param name="TotalEnergy">The energy of all sound. Strong playing near the microphone has 100,000.</param>
/// <param name="WinnerEnergy">The part of it that belongs to the detected pitch.</param>
/// <param name="WinnerPitch">The detected pitch, as a MIDI number with a fraction; 0 or less is silence.</param>
public record struct TunerDataPoint(float TotalEnergy, float WinnerEnergy, float WinnerPitch);

/// <summary>An event with the latest reading of the tuner.</summary>
public sealed class EngineEventWithTunerDataPoint : SceneEvent<TunerDataPoint>;

/// <summary>Reads the pitch once a frame, and removes outliers with a median filter.</summary>
public sealed class NativeTuner : PitchClassifierProcessor
{
    private readonly Observable<TunerDataPoint> _output = new();
    private readonly Action<TunerDataPoint> _raiseEvents;
    private float[] _latestPitches = [];
    private float[] _sortedPitches = [];
    private int _latestPitchIndex;

    public NativeTuner() => _raiseEvents = point =>
    {
        OnPitchDataPoint.Raise(point);
        OnPitch.Raise(point.WinnerPitch);
    };

    public EngineEventWithTunerDataPoint OnPitchDataPoint { get; } = new();

    public EngineEventWithFloat OnPitch { get; } = new();

    /// <summary>Raised once a frame with the loudness of the sound, as a root mean square.</summary>
    public EngineEventWithFloat OnRms { get; } = new();

    /// <summary>The lowest note that is detected from the next start on.</summary>
    public int DefaultLowNote { get; set; } = 48;

    /// <summary>The highest note that is detected from the next start on.</summary>
    public int DefaultHighNote { get; set; } = 84;

    /// <summary>Whether the pitch of a singing voice is detected as well.</summary>
    public bool AcceptsVoices { get; init; }

    /// <summary>The number of readings of which the middle one is used.</summary>
    public int MedianFilterSize { get; init; } = 5;

    public IObservable<TunerDataPoint> Output => _output;

    /// <summary>The lowest note that is detected. Changes take effect at once.</summary>
    public int LowNote
    {
        get => DefaultLowNote;
        set
        {
            DefaultLowNote = value;
            TrySetParameter(Parameter.LowNote, value);
        }
    }

    /// <summary>The highest note that is detected. Changes take effect at once.</summary>
    public int HighNote
    {
        get => DefaultHighNote;
        set
        {
            DefaultHighNote = value;
            TrySetParameter(Parameter.HighNote, value);
        }
    }

    /// <summary>Whether only overtones of the pitch sound. Far from a string's pitch, these are several strings at
    /// once.</summary>
    public bool LacksFundamental => HasInstance && GetParameter(Parameter.LacksFundamental) > 0;

    /// <summary>Returns the energy of a note, which is given by its MIDI number.</summary>
    public float GetBinEnergy(int note) => HasInstance ? GetParameter(Parameter.BinEnergy + note) : 0;

    protected override void EnableStep()
    {
        _output.Subscribe(_raiseEvents, ObservableSubscription.Hot);
        base.EnableStep();
        TrySetParameter(Parameter.LowNote, DefaultLowNote);
        TrySetParameter(Parameter.HighNote, DefaultHighNote);
        TrySetParameter(Parameter.AcceptsVoices, AcceptsVoices ? 1 : 0);
        _latestPitches = new float[MedianFilterSize];
        _sortedPitches = new float[MedianFilterSize];
    }

    protected override void DisableStep()
    {
        base.DisableStep();
        _output.Value = default;
        _output.Unsubscribe(_raiseEvents);
    }

    protected override void UpdateStep()
    {
        if (!HasInstance)
            return;
        // Publishes silence as well, so that observers don't keep the last tone. While the microphone is off, the
        // detector still has its last pitch.
        var isHearing = Stage.Running.Microphone.IsHearing;
        var pitch = FilterOutliers(isHearing ? GetParameter(Parameter.F0) : -1);
        _output.Value = isHearing && pitch >= 0
            ? new(GetParameter(Parameter.TotalEnergy), GetParameter(Parameter.WinnerEnergy), pitch)
            : default;
        OnRms.Raise(GetParameter(Parameter.CurrentRmsEnergy));
    }

    private void TrySetParameter(int parameter, float value)
    {
        if (HasInstance)
            SetParameter(parameter, value);
    }

    private float FilterOutliers(float pitch)
    {
        if (_latestPitches.Length < 2)
            return pitch;
        _latestPitchIndex = (_latestPitchIndex + 1) % _latestPitches.Length;
        _latestPitches[_latestPitchIndex] = pitch;
        _latestPitches.CopyTo(_sortedPitches, 0);
        Array.Sort(_sortedPitches);
        return _sortedPitches[_sortedPitches.Length / 2];
    }
}
