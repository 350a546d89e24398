namespace Modules.Audio.Chords;

/// <summary>Finds out what was played from the tones of a strum. It compares many possible explanations, and chooses
/// the one with the lowest cost if that is clear enough.</summary>
/// <param name="open">The notes of the open strings.</param>
/// <param name="expected">The notes of the strings in the expected chord.</param>
/// <param name="otherChords">Other chords that may be played, with their notes.</param>
internal sealed class StrumDiagnosis(int[] open, int[] expected, (string Chord, int[] Notes)[] otherChords)
{
    /// <summary>The difference in semitones from which an instrument or a string has to be tuned.</summary>
    public const float DetunedSemitones = 0.28f;

    /// <summary>The maximum difference between two pitches that count as the same note, in semitones.</summary>
    public const float NearSemitones = 0.3f;

    /// <summary>How far an instrument may be below its tuning, in semitones. New strings go flat by more than
    /// one.</summary>
    public const float MinShift = -1.4f;

    /// <summary>How far an instrument may be above its tuning, in semitones. Strings hardly ever go sharp.</summary>
    public const float MaxShift = 0.6f;

    /// <summary>How near the pitch of a wrong string has to be to another fret, in semitones, to be held there. If it
    /// is further off, the string is out of tune.</summary>
    public const float ExactSemitones = 0.12f;

    /// <summary>The maximum cost of an explanation, in loud tones. Above it, the fault stays unnamed.</summary>
    private const float MaxCost = 0.95f;

    /// <summary>The minimum difference between the costs of the best and the second explanation. Below it, the fault
    /// stays unnamed.</summary>
    private const float MinLead = 0.1f;

    /// <summary>The maximum cost of a right chord: less than one loud tone may be unexplained.</summary>
    private const float MaxRightCost = 0.8f;

    /// <summary>The cost of a string that is off by a semitone. It grows with the square.</summary>
    private const float CostPerSquaredSemitone = 3;

    /// <summary>The cost of each whole semitone by which the instrument is out of tune.</summary>
    private const float CostPerDetunedSemitone = 0.35f;

    private readonly Candidate[] _candidates = [.. ListCandidates(open, expected, otherChords)];

    /// <summary>Returns the likeliest explanation, or <see cref="StrumFault.Other"/> if none is clear enough.</summary>
    public StrumResult Diagnose(StrumTones tones)
    {
        var detuning = tones.FindDetuning();
        StrumResult best = new(StrumFault.Other);
        float lowestCost = MaxCost, nextCost = float.MaxValue;
        // The detuning is known except for whole semitones, so all of them are tried.
        for (var shift = detuning - 1; shift < MaxShift; shift++)
        {
            if (shift > MinShift)
            {
                foreach (var candidate in _candidates)
                    Consider(Describe(candidate, tones, shift), CalculateCost(candidate, tones, shift));
            }
        }

        var (detunedResult, cost) = DetuningDiagnosis.Explain(tones, open, expected);
        Consider(detunedResult, cost);
        // A similar chord may contain all of the notes and one more.
        var isUnclear = nextCost - lowestCost < MinLead || (best.Fault == StrumFault.None && lowestCost > MaxRightCost);
        return isUnclear ? new(StrumFault.Other) : best;

        void Consider(StrumResult strum, float candidateCost)
        {
            var isSame = KindOf(strum) == KindOf(best);
            if (candidateCost < lowestCost)
                (best, lowestCost, nextCost) = (strum, candidateCost, isSame ? nextCost : lowestCost);
            else if (!isSame)
                nextCost = Math.Min(nextCost, candidateCost);
        }
    }

    private static (StrumFault, int, string?) KindOf(StrumResult strum) =>
        (strum.Traits.SameSoundFault, strum.StringNote, strum.Chord);

    private static IEnumerable<Candidate> ListCandidates(
        int[] open, int[] expected, (string Chord, int[] Notes)[] otherChords)
    {
        // The last argument is the initial cost. Unlikely explanations begin with more.
        yield return new(expected, new(StrumFault.None), 0);
        foreach (var (chord, notes) in otherChords)
            yield return new(notes, new(StrumFault.OtherChord, Chord: chord), IsHidden(notes) ? 0.35f : 0.1f);
        int[] heldStrings = [.. Enumerable.Range(0, open.Length).Where(i => expected[i] != open[i])];
        if (heldStrings.Length > 0)
        {
            yield return new(
                open, heldStrings is [var only] ? new(StrumFault.OpenString, open[only]) : new(StrumFault.OpenStrings),
                0.2f);
        }

        for (var i = 0; i < open.Length; i++)
        {
            var isHeld = heldStrings.Contains(i);
            var semitonesToOtherG = SemitonesToOtherG(open, i);
            // If another string has the octave, it isn't known whether this one has it as well.
            var isHidden = semitonesToOtherG > 0 && expected.Contains(expected[i] + semitonesToOtherG);
            yield return new([.. expected.Where((_, at) => at != i)],
                new(isHidden ? StrumFault.NoLowG : isHeld ? StrumFault.QuietString : StrumFault.TouchedString, open[i]),
                0.4f);
            if (semitonesToOtherG != 0 && !isHidden)
                yield return new(With(i, expected[i] + semitonesToOtherG), new(StrumFault.OtherG, open[i]), 0.45f);
            if (!isHeld)
                continue;
            yield return new(With(i, open[i]), new(StrumFault.OpenString, open[i]), 0.4f);
            for (var other = 0; other < open.Length; other++)
            {
                if (!heldStrings.Contains(other))
                {
                    yield return new(
                        [.. With(i, open[i]).Select((note, at) => at == other ? note + expected[i] - open[i] : note)],
                        new(StrumFault.OtherString, open[i], HeldStringNote: open[other]), 0.4f);
                }
            }
        }

        int[] With(int at, int note) => [.. expected.Select((old, i) => i == at ? note : old)];

        // If another string has the note, or an overtone at it, this may be the expected chord with a quiet string.
        bool IsHidden(int[] notes) => notes.Where((note, i) => note != expected[i]).All(note =>
            notes.Count(note.Equals) > 1 || notes.Any(below => note - below is 12 or 19 or 24));
    }

    /// <summary>The semitones from the G string to the other common tuning of it, an octave away. It is 0 for other
    /// strings.</summary>
    private static int SemitonesToOtherG(int[] open, int i)
    {
        // Only beside an A (69) and a C (60) is the G string tuned in two ways.
        if (!open.Contains(69) || !open.Contains(60))
            return 0;
        return open[i] switch
        {
            67 => -12,
            55 => 12,
            _ => 0,
        };
    }

    /// <summary>The cost of an explanation: tones that are missing, off, or left over.</summary>
    private static float CalculateCost(Candidate candidate, StrumTones tones, float shift)
    {
        var cost = candidate.BaseCost + CostPerDetunedSemitone * Math.Abs(MathF.Round(shift));
        var explained = 0u;
        foreach (var note in candidate.Notes)
        {
            var distance = tones.DistanceFrom(note + shift, NearSemitones);
            cost += Math.Min(1, CostPerSquaredSemitone * distance * distance);
            explained |= tones.PartialsOf(note + shift, NearSemitones);
        }

        return cost + tones.WeightWithout(explained);
    }

    private StrumResult Describe(Candidate candidate, StrumTones tones, float shift)
    {
        if (Math.Abs(shift) > DetunedSemitones)
        {
            // If all strings are held, they may be flat or held one fret too low.
            return DetuningDiagnosis.MayBeOneFretLow(shift) && expected.Zip(open).All(static s => s.First != s.Second)
                ? new(StrumFault.Other) : new(StrumFault.OutOfTune, Semitones: shift);
        }

        if (candidate.Notes.Length != expected.Length)
            return candidate.Strum;

        int[] wrong = [.. Enumerable.Range(0, open.Length).Where(i => candidate.Notes[i] != expected[i])];
        // A single string that is about a semitone too low may be held one fret too low, or out of tune.
        if (wrong is not [var low] || candidate.Notes[low] != expected[low] - 1
            || tones.DistanceFrom(candidate.Notes[low] + shift, NearSemitones) < ExactSemitones)
        {
            return candidate.Strum;
        }

        return candidate.Notes[low] == open[low] ? new(StrumFault.LowString, open[low]) : new(StrumFault.Other);
    }

    /// <summary>Something that the learner may have played.</summary>
    /// <param name="Notes">The notes that sound then.</param>
    /// <param name="Strum">The result that describes it.</param>
    /// <param name="BaseCost">Its initial cost.</param>
    private sealed record Candidate(int[] Notes, StrumResult Strum, float BaseCost);
}
