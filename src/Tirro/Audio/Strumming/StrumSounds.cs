using Cairnel.Analysis;
using Orvo.Music.Instrument;

namespace Modules.Audio.Strumming;

/// <summary>Creates the sound of strummed chords for any tuning.</summary>
internal static class StrumSounds
{
    private const double SecondsBetweenStrings = 0.008;
    private const double ClipSeconds = 2.2;

    /// <summary>The volume of a downstroke, matched to the recordings.</summary>
    private const float DownVolume = 0.4f;

    /// <summary>The volume of an upstroke, matched to the recordings.</summary>
    private const float UpVolume = 0.33f;

    /// <summary>The notes of the open strings in the recordings, in the order of the chord tables.</summary>
    private static readonly int[] RecordedPitches = [69, 64, 60, 67];

    /// <summary>Whether the recordings fit the instrument's tuning.</summary>
    public static bool IsRecorded(IFretboardFingering instrument) => Enumerable.Range(0, instrument.StringCount)
        .Select(index => instrument.PitchForFretOnString(index, 0)).SequenceEqual(RecordedPitches);

    public static SoundClip GetDownstroke(IFretboardFingering instrument, string chord) =>
        IsRecorded(instrument) && PackagedSounds.HasStrokes(chord) ? PackagedSounds.GetStrokes(chord)[0]
        : MixStroke(instrument, chord, isDown: true);

    /// <summary>The strokes of a chord: down, up and muted.</summary>
    public static IReadOnlyList<SoundClip> GetStrokes(IFretboardFingering instrument, string chord)
    {
        var recorded = PackagedSounds.GetStrokes(chord);
        // A muted stroke has hardly any pitch, so the recording fits every tuning.
        return IsRecorded(instrument) ? recorded
            : [MixStroke(instrument, chord, isDown: true), MixStroke(instrument, chord, isDown: false), recorded[2]];
    }

    private static SoundClip MixStroke(IFretboardFingering instrument, string chord, bool isDown)
    {
        var mix = new float[(int)(ClipSeconds * Mixer.Rate)];
        for (var i = 0; i < instrument.StringCount; i++)
        {
            var fret = instrument.FretOnStringForChord(chord, i);
            if (fret < 0)
                continue;
            var tone = PackagedSounds.Get($"tones/{instrument.PitchForFretOnString(i, 0)}")
                .Resample(Math.Pow(2, fret / 12.0));
            // A downstroke reaches the first string of the tables last.
            var order = isDown ? instrument.StringCount - 1 - i : i;
            var start = (int)(order * SecondsBetweenStrings * Mixer.Rate);
            var length = Math.Min(tone.Length, mix.Length - start);
            VectorMath.AddScaled(mix.AsSpan(start, length), tone.AsSpan(0, length), isDown ? DownVolume : UpVolume);
        }

        return new(mix, 1, Mixer.Rate) { Name = chord };
    }
}
