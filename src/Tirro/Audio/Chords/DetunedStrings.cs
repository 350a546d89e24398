namespace Modules.Audio.Chords;

/// <summary>Tries whether all fingers are right, and strings have moved, each by itself.</summary>
internal static class DetunedStrings
{
    /// <summary>What speaks against it before anything is heard, and for each string that is off.</summary>
    private const float BaseCost = 0.3f;
    private const float CostPerString = 0.1f;

    /// <summary>In semitones. As near a string's tones are to each other.</summary>
    private const float NearSemitones = 0.13f;

    /// <summary>A string that is a semitone too low may as well be held a fret too low.</summary>
    public static bool MayBeFret(float semitones) => Math.Abs(semitones + 1) < 0.15f;

    /// <summary>With what speaks against it.</summary>
    public static (StrumResult Strum, float Cost) Find(StrumTones tones, int[] open, int[] wanted)
    {
        (float Bend, uint Tones)[][] strings =
        [
            .. wanted.Select(note => tones.PitchesBetween(note + StrumDiagnosis.MinShift, note + StrumDiagnosis.MaxShift)
                .Select(pitch => (pitch - note, tones.PartialsOf(pitch, NearSemitones))).ToArray()),
        ];
        var least = float.MaxValue;
        float[] best = [];
        var bends = new float[wanted.Length];
        Try(0, 0, BaseCost);
        return (least < float.MaxValue ? Describe(best, open, wanted) : default, least);

        void Try(int at, uint explained, float cost)
        {
            if (at < strings.Length)
            {
                foreach (var (bend, own) in strings[at])
                {
                    bends[at] = bend;
                    Try(at + 1, explained | own, IsOff(bend) ? cost + CostPerString : cost);
                }

                return;
            }

            cost += tones.WeightWithout(explained);
            if (cost < least)
            {
                least = cost;
                best = [.. bends];
            }
        }
    }

    private static bool IsOff(float bend) => Math.Abs(bend) > StrumDiagnosis.DetunedSemitones;

    private static StrumResult Describe(float[] bends, int[] open, int[] wanted)
    {
        int[] off = [.. Enumerable.Range(0, bends.Length).Where(i => IsOff(bends[i]))];
        if (off is [])
            return new(StrumFault.None);
        // Of two strings with the same note nobody can tell which one it is.
        int[] held = [.. wanted.Where((note, i) => note != open[i])];
        if (off.All(i => MayBeFret(bends[i])
                && off.Count(other => wanted[other] == wanted[i]) <= held.Count(wanted[i].Equals)))
        {
            return off is [var low] && wanted[low] == open[low] + 1 && IsAlone(low)
                ? new(StrumFault.OpenString, open[low]) : new(StrumFault.Other);
        }

        return off is [var only]
            ? new(StrumFault.StringOutOfTune, IsAlone(only) ? open[only] : 0, bends[only])
            : new(StrumFault.OutOfTune, Semitones: off.Average(i => bends[i]));

        bool IsAlone(int i) => wanted.Count(note => note == wanted[i]) == 1;
    }
}
