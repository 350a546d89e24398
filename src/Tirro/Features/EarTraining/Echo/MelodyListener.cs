using Modules.Audio.Tuner;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Recognises a tune that the learner plays or sings in any octave, and reports each sound from the
/// microphone.</summary>
internal sealed class MelodyListener : Behaviour
{
    /// <summary>The maximum deviation of a right note in semitones. It is larger than for a string, since a voice is
    /// less steady.</summary>
    public const float ToleranceSemitones = 0.35f;

    /// <summary>How long a note must be held, in readings of the pitch. Speech doesn't hold a pitch for so
    /// long.</summary>
    private const int MinNoteReadings = 20;

    /// <summary>The lowest note of a deep voice, as a MIDI number. It is far below a ukulele.</summary>
    private const int LowestSungNote = 36;
    /// <summary>The highest note that is whistled, as a MIDI number. It is far above a ukulele.</summary>
    private const int HighestWhistledNote = 96;

    private readonly PitchDetector _pitchDetector = new();
    private readonly MelodyDetector _melodyDetector = new()
    {
        PitchTolerance = ToleranceSemitones, MinNoteDuration = MinNoteReadings,
    };

    private readonly SceneObject _detectors;

    public MelodyListener()
    {
        _detectors = new("Ear", active: false)
        {
            new NativeTuner
            {
                AcceptsVoices = true, DefaultLowNote = LowestSungNote, DefaultHighNote = HighestWhistledNote,
            },
            _pitchDetector, _melodyDetector,
        };
        _pitchDetector.OnPitch.AddListener(OnPitchDetected);
        _melodyDetector.OnMelodyDetected.AddListener(OnMelodyDetected.Raise);
        // The new object becomes this component's Object.
        _ = new SceneObject("Echo ear")
        {
            this, _detectors, new SleepBlocker { IsInUse = () => Pitch > 0 }, new MicrophonePermissionChecker
            {
                CheckPermissionOnStart = false, CheckPermissionOnForeground = false,
            },
        };
    }

    public SceneEvent OnMelodyDetected { get; } = new();

    /// <summary>Raised for each sound, with the index of the note that the learner has to play next.</summary>
    public SceneEvent<int, DetectedPitch> PitchHeard { get; } = new();

    /// <summary>The pitch of the last sound as a MIDI number, or 0 if it was too quiet for a note.</summary>
    public float Pitch { get; private set; }

    /// <summary>Starts to listen for a tune, after asking for the microphone if necessary.</summary>
    public void StartListening(int[] melody)
    {
        Object.GetOrAdd<MicrophonePermissionChecker>().DoMicrophoneCheckWithSettings();
        _melodyDetector.SetMelody(melody);
        _detectors.Active = _pitchDetector.Detecting = true;
    }

    public void StopListening()
    {
        _detectors.Active = _pitchDetector.Detecting = false;
        Pitch = 0;
    }

    private void OnPitchDetected(float pitch)
    {
        Pitch = _pitchDetector.Energy < _melodyDetector.EnergyTolerance ? 0 : pitch;
        _melodyDetector.OnPitch(pitch, _pitchDetector.Energy);
        PitchHeard.Raise(_melodyDetector.CurrentNote, new(
            _melodyDetector.InputAvgPitch, _melodyDetector.InputStdDev, _pitchDetector.Energy,
            _melodyDetector.CurrentDiff));
    }
}
