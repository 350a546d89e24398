namespace Modules.Audio.Chords;

/// <summary>Gathers what rings of each strum, and tells what it was.</summary>
internal sealed class StrumAnalyser
{
    /// <summary>Seconds after which a strum is surely over, or another has begun.</summary>
    private const float MaxSeconds = 0.5f;

    /// <summary>Frames after which strings still have the same tones. A voice has wandered on.</summary>
    private const int FramesApart = 4;

    /// <summary>The part of the loud tones that stays then. Of strings it is more than nine tenths, of a voice less
    /// than half.</summary>
    private const float SteadyPart = 0.7f;

    /// <summary>In semitones, from one frame to a later one, and over the whole strum.</summary>
    private const float SameSemitones = 0.08f;
    private const float SameToneSemitones = 0.12f;

    /// <summary>In semitones. As near to each other two tones are no longer told apart all the time.</summary>
    private const float BeatingSemitones = 0.45f;

    /// <summary>In decibels against the loudest tone.</summary>
    private const float LoudDecibels = -12;
    private const float AudibleDecibels = -20;

    /// <summary>The weight of a strum's steady tones, at least. A voice, or a string alone, has less.</summary>
    private const float MinSteadyWeight = 3.5f;

    /// <summary>The weight of what comes and goes meanwhile, or is too low for any string. With more of it nobody can
    /// tell a wrong chord from a right one.</summary>
    private const float MaxForeignWeight = 0.7f;

    private readonly List<(float Pitch, float Level)[]> _frames = [];
    private int[] _openNotes = [];
    private int[] _wantedNotes = [];
    private StrumDiagnosis? _reasons;
    private float _seconds;
    private bool _isPreviousStrum;

    /// <summary>From the next strum on.</summary>
    /// <param name="open">The notes of the open strings.</param>
    /// <param name="wanted">Those of the strings in the wanted chord.</param>
    /// <param name="others">Chords that may be played instead, with their notes.</param>
    public void Expect(int[] open, int[] wanted, (string Chord, int[] Notes)[] others)
    {
        _openNotes = open;
        _wantedNotes = wanted;
        // A chord that leaves strings out isn't compared string by string.
        _reasons = wanted.Length == open.Length ? new(open, wanted, others) : null;
        _frames.Clear();
        _seconds = 0;
        _isPreviousStrum = true;
    }

    public void Stop() => _reasons = null;

    /// <summary>Whether what rings now, right or wrong, rings on strings that should be tuned.</summary>
    public bool IsOutOfTune(ReadOnlySpan<(float Pitch, float Level)> tones) =>
        tones.Length > 0 && _reasons?.Find(new([.. tones])).IsOutOfTune == true;

    /// <param name="tones">All that rings now, as the evaluator reads it.</param>
    /// <param name="seconds">Since the last time.</param>
    /// <returns>What the strum was that has just ended, if one has.</returns>
    public StrumResult? Process(ReadOnlySpan<(float Pitch, float Level)> tones, float seconds)
    {
        if (_reasons is null)
            return null;
        if (tones.Length > 0 && !_isPreviousStrum)
            _frames.Add([.. tones]);
        _seconds = tones.Length > 0 ? _seconds + seconds : 0;
        if (tones.Length > 0 && _seconds < MaxSeconds)
            return null;
        var heard = _frames.Count > FramesApart ? Judge(_reasons) : null;
        _frames.Clear();
        _seconds = 0;
        _isPreviousStrum = false;
        return heard;
    }

    /// <summary>Strings keep their tones while a voice wanders on, so what stays tells what was played.</summary>
    private StrumResult? Judge(StrumDiagnosis reasons)
    {
        var all = AverageTones();
        (float Pitch, float Level)[] steady =
        [
            .. all.Where(static tone => tone.Share > 0.5f).Select(static tone => (tone.Pitch, tone.Level))
                .OrderByDescending(static tone => tone.Level).Take(StrumTones.MaxTones),
        ];
        if (steady.Sum(static tone => StrumTones.Weight(tone.Level)) < MinSteadyWeight)
            return null;
        var heard = reasons.Find(new([.. steady.Select(tone => (tone.Pitch, tone.Level - steady[0].Level))]));
        var lowest = _openNotes.Min() + StrumDiagnosis.MinShift;
        // Two strings that are nearly in tune with each other beat.
        var foreign = all.Where(tone => tone.Pitch < lowest
                || tone.Share <= 0.5f && !steady.Any(known => Math.Abs(known.Pitch - tone.Pitch) < BeatingSemitones))
            .Sum(static tone =>
                tone.Share * Math.Clamp((tone.Level - AudibleDecibels) / (LoudDecibels - AudibleDecibels), 0, 1));
        var isWhole = _wantedNotes.All(note =>
            steady.Any(tone => Math.Abs(tone.Pitch - note) < StrumDiagnosis.NearSemitones));
        var isAlone = IsOfStrings() && (heard.Fault != StrumFault.Other || foreign < MaxForeignWeight);
        return isAlone || heard.Fault == StrumFault.None ? heard : isWhole ? new(StrumFault.Noise) : null;
    }

    /// <summary>Each tone on average, and in which part of the moments it was there.</summary>
    private List<(float Pitch, float Level, float Share)> AverageTones()
    {
        List<(float Pitch, float Level, int Count, int Last)> found = [];
        foreach (var (now, tones) in _frames.Index())
        {
            foreach (var (pitch, level) in tones)
            {
                var at = found.FindIndex(tone => tone.Last < now && Math.Abs(tone.Pitch - pitch) < SameToneSemitones);
                if (at < 0)
                {
                    found.Add((pitch, level, 1, now));
                    continue;
                }

                var (knownPitch, knownLevel, count, _) = found[at];
                found[at] = (knownPitch + (pitch - knownPitch) / (count + 1),
                    knownLevel + (level - knownLevel) / (count + 1), count + 1, now);
            }
        }

        return [.. found.Select(tone => (tone.Pitch, tone.Level, (float)tone.Count / _frames.Count))];
    }

    private bool IsOfStrings() =>
        _frames.Zip(_frames.Skip(FramesApart), static (before, now) =>
        {
            var loud = now.Where(static tone => tone.Level > LoudDecibels).ToArray();
            var same = loud.Count(tone => before.Any(old => Math.Abs(old.Pitch - tone.Pitch) < SameSemitones));
            return (float)same / loud.Length;
        }).Average() > SteadyPart;
}
