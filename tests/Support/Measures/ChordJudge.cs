using Cairnel;
using Support.Sounds;

namespace Support.Measures;

/// <summary>Judges chords like the page of a song, by the energies of their notes. A chord counts as soon as one hop
/// matches.</summary>
internal sealed class ChordJudge
{
    private const int Hop = 512;

    private readonly float[] _sound;
    private readonly float[]? _played;
    private readonly int _lowest, _end;
    private readonly EchoReference _own;
    private readonly PitchClassifier _classifier;

    /// <summary>The energies of all notes by hop, calculated as far as they were requested.</summary>
    private readonly List<float[]> _heard = [];

    /// <param name="sound">What is played.</param>
    /// <param name="lowest">The lowest note that counts.</param>
    /// <param name="end">The note after the highest that counts.</param>
    /// <param name="played">What the application plays meanwhile, in frames of two channels.</param>
    /// <param name="before">Who listened before, to the end.</param>
    public ChordJudge(float[] sound, int lowest, int end, float[]? played = null, ChordJudge? before = null)
    {
        (_sound, _lowest, _end, _played) = (sound, lowest, end, played);
        before?.Energies(before._sound.Length / Hop - 1);
        _own = before?._own ?? new();
        _classifier = new(Hop, _own);
        _classifier.Set(Parameter.LowNote, lowest);
        _classifier.Set(Parameter.HighNote, end);
    }

    /// <summary>Returns the time in seconds at which the notes were accepted, or infinity. Earlier hops than the given
    /// time are ignored.</summary>
    public double Accepts(IEnumerable<int> notes, double from = 0)
    {
        var targets = notes.Distinct().ToArray();
        for (var i = (int)(from * Sound.Rate / Hop); i < _sound.Length / Hop; i++)
        {
            var (chord, weakest) = Ratios(i, targets);
            if (chord >= 0.6 && weakest >= 0.1)
                return (double)(i + 1) * Hop / Sound.Rate;
        }
        return double.PositiveInfinity;
    }

    /// <summary>Returns the energy of the whole chord and of its weakest note, relative to all other notes.</summary>
    public (double Chord, double Weakest) Ratios(int hop, int[] targets)
    {
        var energies = Energies(hop);
        var chord = targets.Sum(note => energies[note]);
        var other = energies[_lowest.._end].Sum() - chord;
        return other > 0 ? (chord / other, targets.Min(note => energies[note]) / other) : (0, 0);
    }

    private float[] Energies(int hop)
    {
        while (_heard.Count <= hop)
        {
            if (_played is not null)
                _own.Write(_played.AsSpan(2 * _heard.Count * Hop, 2 * Hop));
            _classifier.Process(_sound.AsSpan(_heard.Count * Hop, Hop));
            _heard.Add([.. Enumerable.Range(0, 128).Select(note => _classifier.Get(Parameter.BinEnergy + note))]);
        }

        return _heard[hop];
    }
}
