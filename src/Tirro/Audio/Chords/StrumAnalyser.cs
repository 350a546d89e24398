namespace Modules.Audio.Chords;

/// <summary>Follows the sounding tones from frame to frame, separates a strum from voices and noise, and lets <see
/// cref="StrumDiagnosis"/> judge it.</summary>
internal sealed class StrumAnalyser
{
    /// <summary>The seconds after which a strum is judged at the latest, even if it still rings.</summary>
    private const float MaxSeconds = 0.5f;

    /// <summary>How many frames lie between two whose tones are compared. Strings keep their tones for that time, while
    /// voices change.</summary>
    private const int FramesApart = 4;

    /// <summary>The share of loud tones that has to stay the same. For strings it is above 0.9, and for voices below
    /// 0.5.</summary>
    private const float MinSteadyShare = 0.7f;

    /// <summary>The maximum difference of a tone between two frames that are compared, in semitones.</summary>
    private const float MaxFrameDriftSemitones = 0.08f;

    /// <summary>The maximum difference of a tone over the whole strum, in semitones.</summary>
    private const float MaxStrumDriftSemitones = 0.12f;

    /// <summary>The distance in semitones below which two tones beat, and can't always be told apart.</summary>
    private const float BeatingSemitones = 0.45f;

    /// <summary>From this level on a tone counts as loud, in dB below the loudest.</summary>
    private const float LoudDecibels = -12;

    /// <summary>Below this level a tone doesn't count, in dB below the loudest.</summary>
    private const float AudibleDecibels = -20;

    /// <summary>The minimum weight of the steady tones in a strum, where a loud tone weighs 1. Voices and single
    /// strings have less.</summary>
    private const float MinSteadyWeight = 3.5f;

    /// <summary>The maximum weight of other sounds: tones that come and go, or are too low for a string. With more, a
    /// wrong chord can't be told from a right one.</summary>
    private const float MaxForeignWeight = 0.7f;

    private readonly List<(float Pitch, float Level)[]> _frames = [];
    private int[] _openNotes = [];
    private int[] _expectedNotes = [];
    private StrumDiagnosis? _diagnosis;
    private float _ringingSeconds;

    /// <summary>Whether the sounding strum was played before the chord was set. It isn't judged.</summary>
    private bool _isPreviousStrum;

    /// <summary>Sets the chord that is judged from the next strum on.</summary>
    /// <param name="open">The notes of the open strings.</param>
    /// <param name="expected">The notes of the strings in the chord.</param>
    /// <param name="otherChords">Other chords that may be played, with their notes.</param>
    public void Expect(int[] open, int[] expected, (string Chord, int[] Notes)[] otherChords)
    {
        _openNotes = open;
        _expectedNotes = expected;
        // Chords that don't use all strings aren't judged.
        _diagnosis = expected.Length == open.Length ? new(open, expected, otherChords) : null;
        _frames.Clear();
        _ringingSeconds = 0;
        _isPreviousStrum = true;
    }

    /// <summary>Ignores strums until the next chord is set.</summary>
    public void Stop() => _diagnosis = null;

    /// <summary>Whether the sounding strings are out of tune, whatever the chord.</summary>
    public bool IsOutOfTune(ReadOnlySpan<(float Pitch, float Level)> tones) =>
        tones.Length > 0 && _diagnosis?.Diagnose(new([.. tones])).IsOutOfTune == true;

    /// <summary>Processes the tones of a frame.</summary>
    /// <param name="tones">The sounding tones.</param>
    /// <param name="seconds">The time since the last call.</param>
    /// <returns>The result of a strum that has just ended, or null.</returns>
    public StrumResult? Process(ReadOnlySpan<(float Pitch, float Level)> tones, float seconds)
    {
        if (_diagnosis is null)
            return null;
        if (tones.Length > 0 && !_isPreviousStrum)
            _frames.Add([.. tones]);
        _ringingSeconds = tones.Length > 0 ? _ringingSeconds + seconds : 0;
        if (tones.Length > 0 && _ringingSeconds < MaxSeconds)
            return null;
        var result = _frames.Count > FramesApart ? Judge(_diagnosis) : null;
        _frames.Clear();
        _ringingSeconds = 0;
        _isPreviousStrum = false;
        return result;
    }

    /// <summary>Judges a strum by its steady tones. Tones that come and go belong to voices or other sounds.</summary>
    private StrumResult? Judge(StrumDiagnosis diagnosis)
    {
        var tones = AverageTones();
        (float Pitch, float Level)[] steady =
        [
            .. tones.Where(static tone => tone.Share > 0.5f).Select(static tone => (tone.Pitch, tone.Level))
                .OrderByDescending(static tone => tone.Level).Take(StrumTones.MaxTones),
        ];
        if (steady.Sum(static tone => StrumTones.GetWeight(tone.Level)) < MinSteadyWeight)
            return null;
        var result = diagnosis.Diagnose(new([.. steady.Select(tone => (tone.Pitch, tone.Level - steady[0].Level))]));
        var lowestPitch = _openNotes.Min() + StrumDiagnosis.MinShift;
        // Two strings that are nearly in tune with each other beat, so their tones come and go.
        var foreign = tones.Where(tone => tone.Pitch < lowestPitch
                || (tone.Share <= 0.5f
                    && !steady.Any(other => Math.Abs(other.Pitch - tone.Pitch) < BeatingSemitones)))
            .Sum(static tone =>
                tone.Share * Math.Clamp((tone.Level - AudibleDecibels) / (LoudDecibels - AudibleDecibels), 0, 1));
        var isChordComplete = _expectedNotes.All(note =>
            steady.Any(tone => Math.Abs(tone.Pitch - note) < StrumDiagnosis.NearSemitones));
        var isOnlyStrings = HasSteadyTones() && (result.Fault != StrumFault.Other || foreign < MaxForeignWeight);
        if (isOnlyStrings || result.Fault == StrumFault.None)
            return result;
        return isChordComplete ? new(StrumFault.Noise) : null;
    }

    /// <summary>Averages each tone, with the share of frames in which it was heard.</summary>
    private List<(float Pitch, float Level, float Share)> AverageTones()
    {
        List<(float Pitch, float Level, int Count, int Last)> averages = [];
        foreach (var (frame, tones) in _frames.Index())
        {
            foreach (var (pitch, level) in tones)
            {
                var index = averages.FindIndex(
                    tone => tone.Last < frame && Math.Abs(tone.Pitch - pitch) < MaxStrumDriftSemitones);
                if (index < 0)
                {
                    averages.Add((pitch, level, 1, frame));
                    continue;
                }

                var (averagePitch, averageLevel, count, _) = averages[index];
                averages[index] = (averagePitch + (pitch - averagePitch) / (count + 1),
                    averageLevel + (level - averageLevel) / (count + 1), count + 1, frame);
            }
        }

        return [.. averages.Select(tone => (tone.Pitch, tone.Level, (float)tone.Count / _frames.Count))];
    }

    private bool HasSteadyTones() =>
        _frames.Zip(_frames.Skip(FramesApart), static (earlierTones, laterTones) =>
        {
            var loud = laterTones.Where(static tone => tone.Level > LoudDecibels).ToArray();
            var steadyCount = loud.Count(
                tone => earlierTones.Any(earlier => Math.Abs(earlier.Pitch - tone.Pitch) < MaxFrameDriftSemitones));
            // There is always a loud tone, since levels are relative to the loudest.
            return (float)steadyCount / loud.Length;
        }).Average() > MinSteadyShare;
}
