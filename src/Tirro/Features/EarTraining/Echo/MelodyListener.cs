using Modules.Audio.Tuner;
using Tirro.Shell;

namespace Tirro.EarTraining;

/// <summary>Recognises a tune that the learner plays or sings in any octave, and reports each sound.</summary>
internal sealed class MelodyListener : Behaviour
{
    /// <summary>The tolerance in semitones. Larger than for a string, for a voice is less steady.</summary>
    public const float Tolerance = 0.35f;

    /// <summary>The minimum length of a note in frames, which is longer than speech holds a pitch.</summary>
    private const int MinNote = 20;

    /// <summary>The lowest note of a deep voice, which is far below a ukulele. Whistling goes far above it.</summary>
    private const int LowestSung = 36;
    private const int HighestWhistled = 96;

    private readonly PitchDetector _ear = new();
    private readonly MelodyDetector _melodyDetector = new()
    {
        PitchTolerance = Tolerance, MinNoteDuration = MinNote,
    };

    private readonly SceneObject _listening;

    public MelodyListener()
    {
        _listening = new("Ear", active: false)
        {
            new NativeTuner
            {
                AcceptsVoices = true, DefaultLowNote = LowestSung, DefaultHighNote = HighestWhistled,
            },
            _ear, _melodyDetector,
        };
        _ear.OnPitch.AddListener(OnPitchDetected);
        _melodyDetector.OnMelodyDetected.AddListener(OnMelodyDetected.Raise);
        _ = new SceneObject("Echo ear")
        {
            this, _listening, new MicrophonePermissionChecker
            {
                CheckPermissionOnStart = false, CheckPermissionOnForeground = false,
            },
        };
    }

    public SceneEvent OnMelodyDetected { get; } = new();

    /// <summary>Raised with the index of the next note.</summary>
    public SceneEvent<int, DetectedPitch> Heard { get; } = new();

    /// <summary>The pitch of the last sound in its octave, or 0 if it was too quiet for a note.</summary>
    public float Pitch { get; private set; }

    /// <summary>Starts to listen, after asking for the microphone if necessary.</summary>
    public void Listen(int[] melody)
    {
        Object.Require<MicrophonePermissionChecker>().DoMicrophoneCheckWithSettings();
        _melodyDetector.SetMelody(melody);
        _listening.Active = _ear.Detecting = true;
    }

    public void Rest() => _listening.Active = _ear.Detecting = false;

    private void OnPitchDetected(float pitch)
    {
        Pitch = _ear.Energy < _melodyDetector.EnergyTolerance ? 0 : pitch;
        _melodyDetector.OnPitch(pitch, _ear.Energy);
        Heard.Raise(_melodyDetector.CurrentNote, new(
            _melodyDetector.InputAvgPitch, _melodyDetector.InputStdDev, _ear.Energy, _melodyDetector.CurrentDiff));
    }
}
