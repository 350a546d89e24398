using System.Globalization;

namespace Tirro.EarTraining;

/// <summary>Recognises a melody note by note, and starts again after the last one.</summary>
public sealed class MelodyDetector : Component
{
    private const int Octave = 12;

    private CircularBuffer<float> _pitchBuffer = new(1);
    private int _noteReadings;

    public MelodyDetector() => ResetDetection();

    /// <summary>The notes of the melody, as MIDI numbers.</summary>
    public float[] MelodyPitches { get; set; } = [];

    /// <summary>How long a note has to last, in pitch readings.</summary>
    public int MinNoteDuration
    {
        get;
        set
        {
            field = Math.Max(1, value);
            ResetDetection();
        }
    } = 48;

    /// <summary>How steady and how exact a note has to be, in semitones.</summary>
    public float PitchTolerance { get; set; } = 0.1f;

    /// <summary>The minimum energy of a note.</summary>
    public float EnergyTolerance { get; set; } = 1000;

    public bool IgnoreOctave { get; set; } = true;

    public TextLabel? DebugText { get; set; }

    /// <summary>Raised with the number of notes that were detected before this one.</summary>
    public SceneEvent<int> OnNoteDetected { get; init; } = [];

    public SceneEvent OnMelodyDetected { get; init; } = [];

    public int NotesDetected { get; private set; }

    /// <summary>The index of the next note in the melody.</summary>
    public int CurrentNote => MelodyPitches.Length == 0 ? NotesDetected : NotesDetected % MelodyPitches.Length;

    /// <summary>The distance of the last sound from the expected note, relative to <see cref="PitchTolerance"/>. Below
    /// 1 it is near enough.</summary>
    public float CurrentDiff { get; private set; }

    /// <summary>The mean pitch of the latest readings, within one octave (0 to 12) if octaves are ignored.</summary>
    public float InputAvgPitch { get; private set; }

    /// <summary>How unsteady the latest readings are: their standard deviation, in semitones.</summary>
    public float InputStdDev { get; private set; }

    public void SetMelody(int[] pitches) => SetMelody(Array.ConvertAll(pitches, static pitch => (float)pitch));

    public void SetMelody(float[] pitches)
    {
        MelodyPitches = pitches;
        ResetDetection();
    }

    public void ResetDetection()
    {
        NotesDetected = _noteReadings = 0;
        _pitchBuffer = new(MinNoteDuration);
    }

    /// <summary>Processes a reading.</summary>
    /// <param name="pitch">The MIDI number with a fraction; 0 or less is silence, after which a new note
    /// starts.</param>
    /// <param name="energy">The energy of the sound.</param>
    public void OnPitch(float pitch, float energy)
    {
        if (pitch <= 0)
        {
            _noteReadings = 0;
            return;
        }

        // At its start, a note fills the buffer, so that it isn't compared with the silence before.
        for (var i = _noteReadings == 0 ? _pitchBuffer.Count : 1; i > 0; i--)
            _pitchBuffer.Add(pitch);
        var (average, deviation) = _pitchBuffer.AvgAndStdDevWindowed();
        InputAvgPitch = average;
        InputStdDev = deviation;
        _noteReadings = Math.Min(_noteReadings + 1, MinNoteDuration);
        if (MelodyPitches.Length > 0 && energy >= EnergyTolerance)
            Compare(average, MelodyPitches[CurrentNote]);
        DebugText?.Text = string.Create(CultureInfo.InvariantCulture,
            $"Notes Detected: {NotesDetected}\nAvg Pitch: {average}\nStd Dev: {deviation}\nDiff: {CurrentDiff}");
    }

    private void Compare(float pitch, float target)
    {
        var distance = Math.Abs(pitch - target);
        if (IgnoreOctave)
        {
            InputAvgPitch = pitch % Octave;
            // Distances wrap around within the octave.
            distance = Math.Min(distance % Octave, Octave - distance % Octave);
        }

        CurrentDiff = distance / PitchTolerance;
        if (_noteReadings < MinNoteDuration || InputStdDev >= PitchTolerance || CurrentDiff >= 1)
            return;
        // A handler may set the next melody at once.
        var isLast = CurrentNote == MelodyPitches.Length - 1;
        OnNoteDetected.Raise(NotesDetected++);
        if (isLast)
            OnMelodyDetected.Raise();
    }
}
