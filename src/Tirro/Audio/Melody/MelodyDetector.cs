using System.Globalization;

namespace Tirro.EarTraining;

/// <summary>Follows a melody that the learner plays, note by note, and begins again after the last one.</summary>
public sealed class MelodyDetector : Component
{
    private const int Octave = 12;

    private CircularBuffer<float> _pitchBuffer = new(1);
    private int _samePitches;

    public MelodyDetector() => ResetDetection();

    /// <summary>As note numbers.</summary>
    public float[] MelodyPitches { get; set; } = [];

    /// <summary>In pitches that have to be alike.</summary>
    public int MinNoteDuration
    {
        get;
        set
        {
            field = Math.Max(1, value);
            ResetDetection();
        }
    } = 48;

    /// <summary>In semitones, for how steady and how right a note is.</summary>
    public float PitchTolerance { get; set; } = 0.1f;

    /// <summary>Fainter sounds are not part of the melody.</summary>
    public float EnergyTolerance { get; set; } = 1000;

    public bool IgnoreOctave { get; set; } = true;

    public TextLabel? DebugText { get; set; }

    /// <summary>Gets how many notes were detected before this one.</summary>
    public SceneEvent<int> OnNoteDetected { get; init; } = [];

    public SceneEvent OnMelodyDetected { get; init; } = [];

    public int NotesDetected { get; private set; }

    /// <summary>Which note of the melody comes next.</summary>
    public int CurrentNote => MelodyPitches.Length == 0 ? NotesDetected : NotesDetected % MelodyPitches.Length;

    /// <summary>How far the last sound was from the note, against the tolerance.</summary>
    public float CurrentDiff { get; private set; }

    public float InputAvgPitch { get; private set; }

    public float InputStdDev { get; private set; }

    public void SetMelody(int[] pitches) => SetMelody(Array.ConvertAll(pitches, static pitch => (float)pitch));

    public void SetMelody(float[] pitches)
    {
        MelodyPitches = pitches;
        ResetDetection();
    }

    public void ResetDetection()
    {
        NotesDetected = _samePitches = 0;
        _pitchBuffer = new(MinNoteDuration);
    }

    /// <param name="pitch">0 or below is silence, which is no note: the next one begins afresh.</param>
    /// <param name="energy">How loud it is.</param>
    public void OnPitch(float pitch, float energy)
    {
        if (pitch <= 0)
        {
            _samePitches = 0;
            return;
        }

        // At first the note is compared with itself, not with the silence before it.
        for (var i = _samePitches == 0 ? _pitchBuffer.Count : 1; i > 0; i--)
            _pitchBuffer.Add(pitch);
        var (average, spread) = _pitchBuffer.AvgAndStdDevWindowed();
        InputAvgPitch = average;
        InputStdDev = spread;
        _samePitches = Math.Min(_samePitches + 1, MinNoteDuration);
        if (MelodyPitches.Length > 0 && energy >= EnergyTolerance)
            Compare(average, MelodyPitches[CurrentNote]);
        DebugText?.Text = string.Create(CultureInfo.InvariantCulture,
            $"Notes Detected: {NotesDetected}\nAvg Pitch: {average}\nStd Dev: {spread}\nDiff: {CurrentDiff}");
    }

    private void Compare(float pitch, float target)
    {
        var distance = Math.Abs(pitch - target);
        if (IgnoreOctave)
        {
            InputAvgPitch = pitch % Octave;
            // A little below C is near to C, not at the other end of the octave.
            distance = Math.Min(distance % Octave, Octave - distance % Octave);
        }

        CurrentDiff = distance / PitchTolerance;
        if (_samePitches < MinNoteDuration || InputStdDev >= PitchTolerance || CurrentDiff >= 1)
            return;
        // Whoever hears of the note may set the next melody at once.
        var isLast = CurrentNote == MelodyPitches.Length - 1;
        OnNoteDetected.Raise(NotesDetected++);
        if (isLast)
            OnMelodyDetected.Raise();
    }
}
