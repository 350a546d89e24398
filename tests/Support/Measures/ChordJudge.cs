using Cairnel;
using Support.Sounds;

namespace Support.Measures;

/// Judges chords by the energies of notes, as the play-along page does: it counts as soon as one hop agrees.
internal sealed class ChordJudge
{
    private const int Hop = 512;

    private readonly List<float[]> _hops = [];
    private readonly int _lowest, _end;

    /// <param name="sound">What is played.</param>
    /// <param name="lowest">The lowest note that counts.</param>
    /// <param name="end">The note after the highest that counts.</param>
    public ChordJudge(float[] sound, int lowest, int end)
    {
        (_lowest, _end) = (lowest, end);
        var classifier = new PitchClassifier(Hop);
        classifier.Set(Parameter.LowNote, lowest);
        classifier.Set(Parameter.HighNote, end);
        for (var start = 0; start + Hop <= sound.Length; start += Hop)
        {
            classifier.Hear(sound.AsSpan(start, Hop));
            _hops.Add([.. Enumerable.Range(0, 128).Select(note => classifier.Get(Parameter.BinEnergy + note))]);
        }
    }

    /// Seconds until the notes were accepted, not before this time; infinite if they never were.
    public double Accepts(IEnumerable<int> notes, double from = 0)
    {
        var targets = notes.Distinct().ToArray();
        for (var i = (int)(from * Sound.Rate / Hop); i < _hops.Count; i++)
        {
            var (chord, weakest) = Ratios(i, targets);
            if (chord >= 0.6 && weakest >= 0.1)
                return (double)(i + 1) * Hop / Sound.Rate;
        }
        return double.PositiveInfinity;
    }

    /// The energy of the notes together, and of the weakest of them, against all other notes.
    public (double Chord, double Weakest) Ratios(int hop, int[] targets)
    {
        var energies = _hops[hop];
        var chord = targets.Sum(note => energies[note]);
        var other = energies[_lowest.._end].Sum() - chord;
        return other > 0 ? (chord / other, targets.Min(note => energies[note]) / other) : (0, 0);
    }
}
