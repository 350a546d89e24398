namespace Modules.Audio.Chords;

/// <summary>Tries to explain a strum by single strings that are out of tune, while the fingers are right.</summary>
internal static class DetunedStrings
{
    /// <summary>The initial cost of this explanation.</summary>
    private const float BaseCost = 0.3f;
    /// <summary>The cost of each string that is out of tune.</summary>
    private const float CostPerString = 0.1f;

    /// <summary>How near a partial has to be to count as the string's, in semitones.</summary>
    private const float NearSemitones = 0.13f;

    /// <summary>Whether a string that is off by this much may also be held one fret too low.</summary>
    public static bool MayBeFret(float semitones) => Math.Abs(semitones + 1) < 0.15f;

    /// <summary>Finds the deviation of each string that explains the tones best. The cost is higher the worse it
    /// explains them.</summary>
    public static (StrumResult Strum, float Cost) Find(StrumTones tones, int[] open, int[] wanted)
    {
        (float Deviation, uint Partials)[][] strings =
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
        // If two strings have the same note, it isn't known which of them is off.
        int[] held = [.. wanted.Where((note, i) => note != open[i])];
        if (off.All(i => MayBeFret(bends[i])
                && off.Count(other => wanted[other] == wanted[i]) <= held.Count(wanted[i].Equals)))
        {
            return off is [var low] && wanted[low] == open[low] + 1 && IsOnlyOne(low)
                ? new(StrumFault.OpenString, open[low]) : new(StrumFault.Other);
        }

        return off is [var only]
            ? new(StrumFault.StringOutOfTune, IsOnlyOne(only) ? open[only] : 0, bends[only])
            : new(StrumFault.OutOfTune, Semitones: off.Average(i => bends[i]));

        bool IsOnlyOne(int i) => wanted.Count(note => note == wanted[i]) == 1;
    }
}
