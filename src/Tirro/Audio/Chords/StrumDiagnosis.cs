namespace Modules.Audio.Chords;

/// <summary>Finds what explains best how a strum sounds in which a chord was wanted.</summary>
/// <param name="open">The notes of the open strings.</param>
/// <param name="wanted">Those of the strings in the wanted chord.</param>
/// <param name="others">Chords that may be played instead, with their notes.</param>
internal sealed class StrumDiagnosis(int[] open, int[] wanted, (string Chord, int[] Notes)[] others)
{
    /// <summary>In semitones. Further off an instrument has to be tuned first, and what is nearer is the same
    /// note.</summary>
    public const float DetunedSemitones = 0.28f;
    public const float NearSemitones = 0.3f;

    /// <summary>New strings sink by more than a semitone, but hardly ever rise.</summary>
    public const float MinShift = -1.4f;
    public const float MaxShift = 0.6f;

    /// <summary>Semitones by which a string is off that rings open beside others that are in tune.</summary>
    private const float ExactSemitones = 0.12f;

    /// <summary>How much may speak against a reason, in loud tones, and by how much more against the next one. Else it
    /// is none that one could name.</summary>
    private const float MaxCost = 0.95f;
    private const float MinLead = 0.1f;

    /// <summary>What may be left unexplained of a chord that is right: less than one loud tone.</summary>
    private const float MaxRightCost = 0.8f;

    /// <summary>What speaks against a reason if each string is off by a semitone, squared.</summary>
    private const float StrayCost = 3;

    private readonly Candidate[] _candidates = [.. ListCandidates(open, wanted, others)];

    public StrumResult Find(StrumTones tones)
    {
        var between = tones.FindDetuning();
        StrumResult best = new(StrumFault.Other);
        float least = MaxCost, next = float.MaxValue;
        for (var shift = between - 1; shift < MaxShift; shift++)
        {
            if (shift > MinShift)
            {
                foreach (var way in _candidates)
                    Weigh(Describe(way, tones, shift), Cost(way, tones, shift));
            }
        }

        var (bent, cost) = DetunedStrings.Find(tones, open, wanted);
        Weigh(bent, cost);
        // A neighbour of the chord may have all of its notes, and one besides.
        var isUnclear = next - least < MinLead || best.Fault == StrumFault.None && least > MaxRightCost;
        return isUnclear ? new(StrumFault.Other) : best;

        void Weigh(StrumResult strum, float against)
        {
            var isSame = KindOf(strum) == KindOf(best);
            if (against < least)
                (best, least, next) = (strum, against, isSame ? next : least);
            else if (!isSame)
                next = Math.Min(next, against);
        }
    }

    private static (StrumFault, int, string?) KindOf(StrumResult strum) =>
        (strum.Meaning.Sound, strum.String, strum.Chord);

    private static IEnumerable<Candidate> ListCandidates(int[] open, int[] wanted, (string Chord, int[] Notes)[] others)
    {
        yield return new(wanted, new(StrumFault.None), 0);
        foreach (var (chord, notes) in others)
            yield return new(notes, new(StrumFault.OtherChord, Chord: chord), IsHidden(notes) ? 0.35f : 0.1f);
        int[] held = [.. Enumerable.Range(0, open.Length).Where(i => wanted[i] != open[i])];
        if (held.Length > 0)
            yield return new(
                open, held is [var only] ? new(StrumFault.OpenString, open[only]) : new(StrumFault.OpenStrings), 0.2f);
        for (var i = 0; i < open.Length; i++)
        {
            var isHeld = held.Contains(i);
            var octave = Octave(open, i);
            // Where another string has the octave, nobody can tell whether this one has it, too.
            var isHidden = octave > 0 && wanted.Contains(wanted[i] + octave);
            yield return new([.. wanted.Where((_, at) => at != i)],
                new(isHidden ? StrumFault.NoLowG : isHeld ? StrumFault.QuietString : StrumFault.TouchedString, open[i]),
                0.4f);
            if (octave != 0 && !isHidden)
                yield return new(With(i, wanted[i] + octave), new(StrumFault.OtherG, open[i]), 0.45f);
            if (!isHeld)
                continue;
            yield return new(With(i, open[i]), new(StrumFault.OpenString, open[i]), 0.4f);
            for (var to = 0; to < open.Length; to++)
            {
                if (!held.Contains(to))
                {
                    yield return new(
                        [.. With(i, open[i]).Select((note, at) => at == to ? note + wanted[i] - open[i] : note)],
                        new(StrumFault.OtherString, open[i], Held: open[to]), 0.4f);
                }
            }
        }

        int[] With(int at, int note) => [.. wanted.Select((old, i) => i == at ? note : old)];

        // Where another string has the note as well, or as an overtone, it may be the wanted chord with a quiet string.
        bool IsHidden(int[] notes) => notes.Where((note, i) => note != wanted[i]).All(note =>
            notes.Count(note.Equals) > 1 || notes.Any(below => note - below is 12 or 19 or 24));
    }

    /// <summary>Semitones to where ukuleles have their G string that differ in nothing else.</summary>
    private static int Octave(int[] open, int i) => !open.Contains(69) || !open.Contains(60) ? 0 : open[i] switch
    {
        67 => -12,
        55 => 12,
        _ => 0,
    };

    /// <summary>What speaks against it.</summary>
    private static float Cost(Candidate way, StrumTones tones, float shift)
    {
        var cost = way.Unlikely + 0.35f * Math.Abs(MathF.Round(shift));
        var explained = 0u;
        foreach (var note in way.Notes)
        {
            var away = tones.DistanceFrom(note + shift, NearSemitones);
            cost += Math.Min(1, StrayCost * away * away);
            explained |= tones.PartialsOf(note + shift, NearSemitones);
        }

        return cost + tones.WeightWithout(explained);
    }

    private StrumResult Describe(Candidate way, StrumTones tones, float shift)
    {
        if (Math.Abs(shift) > DetunedSemitones)
        {
            // Nobody can tell whether strings have sunk that are all held, or are held a fret too low.
            return DetunedStrings.MayBeFret(shift) && wanted.Zip(open).All(static s => s.First != s.Second)
                ? new(StrumFault.Other) : new(StrumFault.OutOfTune, Semitones: shift);
        }

        if (way.Notes.Length != wanted.Length
            || Enumerable.Range(0, open.Length).Where(i => way.Notes[i] != wanted[i]).ToArray() is not [var i]
            || way.Notes[i] != wanted[i] - 1 || tones.DistanceFrom(way.Notes[i] + shift, NearSemitones) < ExactSemitones)
        {
            return way.Strum;
        }

        return way.Notes[i] == open[i] ? new(StrumFault.LowString, open[i]) : new(StrumFault.Other);
    }

    /// <summary>What a learner may have played.</summary>
    /// <param name="Notes">Those that ring then.</param>
    /// <param name="Strum">What it is called.</param>
    /// <param name="Unlikely">What speaks against it before anything is heard.</param>
    private sealed record Candidate(int[] Notes, StrumResult Strum, float Unlikely);
}
