namespace Modules.Audio.Chords;

/// <summary>What keeps a strum from being the wanted chord.</summary>
public enum StrumFault
{
    /// <summary>All of its notes are there, as far as one can tell.</summary>
    None,
    OutOfTune,
    OpenStrings,

    /// <summary>One string rings open that a finger should hold.</summary>
    OpenString,

    /// <summary>A string doesn't ring that a finger holds.</summary>
    QuietString,

    /// <summary>A string doesn't ring that no finger should touch.</summary>
    TouchedString,

    /// <summary>Another chord that the learner knows.</summary>
    OtherChord,
    Other,
}

/// <summary>A strum beside the chord that was wanted.</summary>
/// <param name="Fault">What is the matter with it.</param>
/// <param name="String">The open note of the string that it is about, where it is about one.</param>
/// <param name="Semitones">By how much the instrument is too high.</param>
/// <param name="Chord">The one that was played instead, where it is known.</param>
public readonly record struct HeardStrum(StrumFault Fault, int String, float Semitones, string? Chord = null)
{
    /// <summary>Semitones from a string's note to its overtones.</summary>
    private static readonly float[] Overtones = [12, 19.02f, 24, 27.86f, 31.02f, 33.69f, 36, 38.04f, 39.86f];

    /// <summary>In semitones. Further off an instrument has to be tuned first, and what is nearer is the same
    /// note.</summary>
    private const float Sunk = 0.28f, Near = 0.3f;

    /// <summary>New strings sink by more than a semitone, but hardly ever rise.</summary>
    private const float Lowest = -1.4f, Highest = 0.6f;

    /// <summary>In decibels against the loudest tone: a string is heard above the first one. What is louder than the
    /// second is certainly played.</summary>
    private const float Faint = -30, Plain = -12;

    /// <summary>What may be left unexplained of a chord that is right: less than one loud tone.</summary>
    private const float Whole = 0.8f;

    /// <summary>Finds what explains the tones best.</summary>
    /// <param name="tones">All that rings, overtones as well: MIDI notes with fraction, and decibels against the
    /// loudest.</param>
    /// <param name="open">The notes of the open strings.</param>
    /// <param name="wanted">Those of the strings in the wanted chord.</param>
    /// <param name="others">Chords that may have been played instead, with their notes.</param>
    public static HeardStrum Tell(
        ReadOnlySpan<(float Pitch, float Level)> tones, IReadOnlyList<int> open, IReadOnlyList<int> wanted,
        IReadOnlyList<(string Chord, int[] Notes)>? others = null)
    {
        var between = BetweenKeys(tones);
        HeardStrum best = new(StrumFault.Other, 0, between);
        // A fault for which nearly nothing speaks is none that one could name.
        var least = 1.5f;
        for (var shift = between - 1; shift < Highest; shift++)
        {
            if (shift < Lowest)
                continue;
            var far = 0.5f * Math.Abs(MathF.Round(shift));
            Try(tones, wanted, StrumFault.None, 0, far);
            foreach (var (chord, notes) in others ?? [])
                Try(tones, notes, StrumFault.OtherChord, 0, far + 0.1f, chord);
            if (!open.SequenceEqual(wanted))
                Try(tones, open, StrumFault.OpenStrings, 0, far + 0.2f);
            for (var i = 0; i < wanted.Count; i++)
            {
                var isHeld = wanted[i] != open[i];
                Try(tones, [.. wanted.Where((_, at) => at != i)],
                    isHeld ? StrumFault.QuietString : StrumFault.TouchedString, open[i], far + 0.4f);
                if (isHeld)
                    Try(tones, [.. wanted.Select((note, at) => at == i ? open[i] : note)], StrumFault.OpenString,
                        open[i], far + 0.4f);
            }

            void Try(
                ReadOnlySpan<(float Pitch, float Level)> heard, IReadOnlyList<int> notes, StrumFault fault, int at,
                float unlikely, string? chord = null)
            {
                var cost = unlikely + Unexplained(heard, notes, shift);
                if (cost >= least)
                    return;
                least = cost;
                best = new(Math.Abs(shift) > Sunk ? StrumFault.OutOfTune : fault, at, shift, chord);
            }
        }

        // A neighbour of the chord may have all of its notes, and one besides.
        return best.Fault == StrumFault.None && least > Whole ? new(StrumFault.Other, 0, between) : best;
    }

    /// <summary>The strings that aren't heard, and the tones that none of them has.</summary>
    private static float Unexplained(
        ReadOnlySpan<(float Pitch, float Level)> tones, IReadOnlyList<int> notes, float shift)
    {
        var cost = 0f;
        foreach (var note in notes)
        {
            var isHeard = false;
            foreach (var (pitch, level) in tones)
                isHeard |= level > Faint && Math.Abs(pitch - note - shift) < Near;
            cost += isHeard ? 0 : 1;
        }

        foreach (var (pitch, level) in tones)
            if (!IsExplained(pitch - shift, notes))
                cost += Math.Clamp((level - Faint) / (Plain - Faint), 0, 1);
        return cost;
    }

    private static bool IsExplained(float pitch, IReadOnlyList<int> notes)
    {
        foreach (var note in notes)
        {
            if (Math.Abs(pitch - note) < Near)
                return true;
            foreach (var overtone in Overtones)
                if (Math.Abs(pitch - note - overtone) < Near)
                    return true;
        }

        return false;
    }

    /// <summary>By how much the tones lie above the keys of a piano, or below them.</summary>
    private static float BetweenKeys(ReadOnlySpan<(float Pitch, float Level)> tones)
    {
        var (x, y) = (0f, 0f);
        foreach (var (pitch, level) in tones)
        {
            var (sine, cosine) = MathF.SinCos(MathF.Tau * pitch);
            var weight = MathF.Pow(10, level / 20);
            (x, y) = (x + weight * cosine, y + weight * sine);
        }

        return MathF.Atan2(y, x) / MathF.Tau;
    }
}
