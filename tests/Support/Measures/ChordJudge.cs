using Cairnel;
using Support.Sounds;

namespace Support.Measures;

/// <summary>Judges chords by the energies of notes, as the play-along page does: a chord counts as soon as it fits one
/// hop of samples.</summary>
internal sealed class ChordJudge
{
    private const int Hop = 512;

    private readonly float[] _microphoneSamples;
    private readonly float[]? _playedByApplication;
    private readonly Dropouts? _dropouts;
    private readonly int _lowestNote, _endNote;
    private readonly EchoReference _echoReference;
    private readonly PitchClassifier _classifier;

    /// <summary>The energies of all notes after each hop. Calculated on demand.</summary>
    private readonly List<float[]> _energies = [];

    /// <param name="sound">What is played.</param>
    /// <param name="lowest">The lowest note that counts.</param>
    /// <param name="end">The note after the highest that counts.</param>
    /// <param name="played">What the application plays meanwhile, in frames of two channels.</param>
    /// <param name="before">Who listened before, to the end.</param>
    /// <param name="dropouts">The dropouts of what the application plays.</param>
    public ChordJudge(
        float[] sound, int lowest, int end, float[]? played = null, ChordJudge? before = null,
        Dropouts? dropouts = null)
    {
        (_microphoneSamples, _lowestNote, _endNote, _playedByApplication) = (sound, lowest, end, played);
        _dropouts = dropouts;
        before?.GetEnergies(before._microphoneSamples.Length / Hop - 1);
        _echoReference = before?._echoReference ?? new();
        _classifier = new(Hop, _echoReference);
        _classifier.Set(Parameter.LowNote, lowest);
        _classifier.Set(Parameter.HighNote, end);
    }

    /// <summary>Returns the second from which the notes are accepted, at or after this time; infinity if they never
    /// are.</summary>
    public double FindAcceptance(IEnumerable<int> notes, double from = 0)
    {
        var targets = notes.Distinct().ToArray();
        for (var i = (int)(from * Sound.Rate / Hop); i < _microphoneSamples.Length / Hop; i++)
        {
            var (chord, weakest) = GetRatios(i, targets);
            if (chord >= 0.6 && weakest >= 0.1)
                return (double)(i + 1) * Hop / Sound.Rate;
        }
        return double.PositiveInfinity;
    }

    /// <summary>Returns the energy of the chord's notes together, and that of the weakest one, each divided by the
    /// energy of all other notes.</summary>
    public (double Chord, double Weakest) GetRatios(int hop, int[] targets)
    {
        var energies = GetEnergies(hop);
        var chord = targets.Sum(note => energies[note]);
        var other = energies[_lowestNote.._endNote].Sum() - chord;
        return other > 0 ? (chord / other, targets.Min(note => energies[note]) / other) : (0, 0);
    }

    private float[] GetEnergies(int hop)
    {
        while (_energies.Count <= hop)
        {
            if (_playedByApplication is not null)
            {
                var (start, end) = (CountPlayed(_energies.Count), CountPlayed(_energies.Count + 1));
                _echoReference.Write(_playedByApplication.AsSpan((2 * start)..(2 * end)));
            }

            _classifier.Process(_microphoneSamples.AsSpan(_energies.Count * Hop, Hop));
            _energies.Add([.. Enumerable.Range(0, 128).Select(note => _classifier.Get(Parameter.BinEnergy + note))]);
        }

        return _energies[hop];
    }

    /// <summary>The frames that the application has played after some hops.</summary>
    private int CountPlayed(int hops) => _dropouts?.CountPlayed(hops * Hop) ?? hops * Hop;
}
