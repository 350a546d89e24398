using Orvo.Music.Instrument;

namespace Modules.Audio.Chords;

/// <summary>Tells of each strum what keeps it from being the wanted chord.</summary>
public sealed class StrumJudge(ChordAcceptanceEvaluator ears) : Behaviour
{
    /// <summary>Seconds after which a strum is surely over, or another has begun.</summary>
    private const float Longest = 0.5f;

    /// <summary>Moments that have to say the same.</summary>
    private const int Least = 4;

    private readonly List<HeardStrum> _moments = [];
    private int[] _open = [], _wanted = [];
    private float _lasted;
    private bool _isEarlier;

    public SceneEvent<HeardStrum> Heard { get; } = new();

    /// <summary>From the next strum on.</summary>
    public void Expect(IFretboardFingering instrument, string chord)
    {
        int[] strings = [.. Enumerable.Range(0, instrument.StringCount)
            .Where(s => instrument.FretOnStringForChord(chord, s) >= 0)];
        _open = [.. strings.Select(s => instrument.PitchForFretOnString(s, 0))];
        _wanted = [.. strings.Select(s => instrument.PitchForFretOnString(s, instrument.FretOnStringForChord(chord, s)))];
        _moments.Clear();
        (_lasted, _isEarlier) = (0, true);
    }

    public void Rest() => _wanted = [];

    protected override void UpdateStep()
    {
        if (_wanted.Length == 0)
            return;
        var tones = ears.ReadTones();
        if (tones.Length > 0 && !_isEarlier)
            _moments.Add(HeardStrum.Tell(tones, _open, _wanted));
        _lasted = tones.Length > 0 ? _lasted + Stage.Running.Clock.Delta : 0;
        if (tones.Length > 0 && _lasted < Longest)
            return;
        var verdict = _moments.CountBy(static moment => (moment.Fault, moment.String))
            .OrderByDescending(static same => same.Value).FirstOrDefault();
        var last = _moments.FindLast(moment => (moment.Fault, moment.String) == verdict.Key);
        _moments.Clear();
        (_lasted, _isEarlier) = (0, false);
        if (verdict.Value >= Least)
            Heard.Raise(last);
    }
}
