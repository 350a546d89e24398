using Modules.Audio.Tuner;
using Tirro.Shell;

namespace Tirro.EarTraining;

/// <summary>Hears the learner play or sing a tune back, from any octave, and tells what it hears at every
/// sound.</summary>
internal sealed class MelodyListener : Behaviour
{
    /// <summary>In semitones. A voice is less steady than a string.</summary>
    public const float Tolerance = 0.35f;

    /// <summary>In frames. Nobody who talks keeps a pitch for that long.</summary>
    private const int MinNote = 20;

    /// <summary>What a deep voice reaches, far below a ukulele, and what is whistled, far above it.</summary>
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

    /// <summary>With the note that comes next.</summary>
    public SceneEvent<int, DetectedPitch> Heard { get; } = new();

    /// <summary>The last sound's own, in its octave; 0 if it was too faint for a note.</summary>
    public float Pitch { get; private set; }

    /// <summary>Asks for the microphone, if need be.</summary>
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
