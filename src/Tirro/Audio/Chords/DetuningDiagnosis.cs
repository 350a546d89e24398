namespace Modules.Audio.Chords;

/// <summary>Tries to explain a strum by single strings that are out of tune, while the fingers are right.</summary>
internal static class DetuningDiagnosis
{
    /// <summary>The initial cost of this explanation. A cost of 1 is that of a loud tone that stays
    /// unexplained.</summary>
    private const float BaseCost = 0.3f;

    /// <summary>The cost of each string that is out of tune.</summary>
    private const float CostPerString = 0.1f;

    /// <summary>How near a partial has to be to count as the string's, in semitones.</summary>
    private const float PartialToleranceSemitones = 0.13f;

    /// <summary>Whether a string that is off by this much may also be held one fret too low.</summary>
    public static bool MayBeOneFretLow(float semitones) => Math.Abs(semitones + 1) < StrumDiagnosis.ExactSemitones;

    /// <summary>Finds the deviation of each string that explains the tones best. The cost is higher the worse it
    /// explains them.</summary>
    public static (StrumResult Strum, float Cost) Explain(StrumTones tones, int[] open, int[] expected)
    {
        (float Deviation, uint Partials)[][] candidatesByString =
        [
            .. expected.Select(note => tones
                .PitchesBetween(note + StrumDiagnosis.MinShift, note + StrumDiagnosis.MaxShift)
                .Select(pitch => (pitch - note, tones.PartialsOf(pitch, PartialToleranceSemitones))).ToArray()),
        ];
        var lowestCost = float.MaxValue;
        float[] bestDeviations = [];
        var deviations = new float[expected.Length];
        Search(0, 0, BaseCost);
        return (lowestCost < float.MaxValue ? Describe(bestDeviations, open, expected) : default, lowestCost);

        void Search(int index, uint explained, float cost)
        {
            if (index < candidatesByString.Length)
            {
                foreach (var (deviation, partials) in candidatesByString[index])
                {
                    deviations[index] = deviation;
                    Search(index + 1, explained | partials, IsDetuned(deviation) ? cost + CostPerString : cost);
                }

                return;
            }

            cost += tones.WeightWithout(explained);
            if (cost < lowestCost)
            {
                lowestCost = cost;
                bestDeviations = [.. deviations];
            }
        }
    }

    private static bool IsDetuned(float semitones) => Math.Abs(semitones) > StrumDiagnosis.DetunedSemitones;

    private static StrumResult Describe(float[] deviations, int[] open, int[] expected)
    {
        int[] detuned = [.. Enumerable.Range(0, deviations.Length).Where(i => IsDetuned(deviations[i]))];
        if (detuned is [])
            return new(StrumFault.None);
        // If two strings have the same note, it isn't known which of them is off.
        int[] heldNotes = [.. expected.Where((note, i) => note != open[i])];
        if (detuned.All(i => MayBeOneFretLow(deviations[i])
                && detuned.Count(other => expected[other] == expected[i]) <= heldNotes.Count(expected[i].Equals)))
        {
            return detuned is [var low] && expected[low] == open[low] + 1 && IsOnlyOne(low)
                ? new(StrumFault.OpenString, open[low]) : new(StrumFault.Other);
        }

        return detuned is [var only]
            ? new(StrumFault.StringOutOfTune, IsOnlyOne(only) ? open[only] : 0, deviations[only])
            : new(StrumFault.OutOfTune, Semitones: detuned.Average(i => deviations[i]));

        bool IsOnlyOne(int i) => expected.Count(note => note == expected[i]) == 1;
    }
}
