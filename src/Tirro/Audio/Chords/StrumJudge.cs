using Orvo.Music.Instrument;

namespace Modules.Audio.Chords;

/// <summary>Tells of each strum what keeps it from being the wanted chord.</summary>
public sealed class StrumJudge(ChordAcceptanceEvaluator ears) : Behaviour
{
    /// <summary>Seconds after which a strum is surely over, or another has begun.</summary>
    private const float Longest = 0.5f;

    /// <summary>Frames after which strings still have the same tones. A voice has wandered on.</summary>
    private const int Apart = 4;

    /// <summary>The part of the loud tones that stays. Of strings it is more than nine tenths, of a voice less than
    /// half.</summary>
    private const float Steady = 0.7f;

    /// <summary>In semitones, and in decibels against the loudest tone.</summary>
    private const float Same = 0.08f, Loud = -12;

    /// <summary>So many moments tell enough of a strum.</summary>
    private const int Asked = 7;

    private readonly List<(float Pitch, float Level)[]> _moments = [];
    private int[] _open = [], _wanted = [];
    private (string, int[])[] _others = [];
    private float _lasted;
    private bool _isEarlier;

    public SceneEvent<HeardStrum> Heard { get; } = new();

    /// <summary>From the next strum on.</summary>
    public void Expect(IFretboardFingering instrument, string chord, IEnumerable<string> others)
    {
        _open = [.. Enumerable.Range(0, instrument.StringCount).Select(s => instrument.PitchForFretOnString(s, 0))];
        _wanted = [.. instrument.PitchesOf(chord)];
        _others =
        [
            .. others.Distinct().Where(other => other != chord)
                .Select(other => (other, instrument.PitchesOf(other).ToArray())),
        ];
        _moments.Clear();
        (_lasted, _isEarlier) = (0, true);
    }

    public void Rest() => _wanted = [];

    /// <summary>What rings now, right or wrong, rings on strings that should be tuned.</summary>
    public bool IsOutOfTune() => _wanted.Length == _open.Length && ears.ReadTones() is { Length: > 0 } tones
        && HeardStrum.Tell(tones, _open, _wanted, _others).Fault == StrumFault.OutOfTune;

    protected override void UpdateStep()
    {
        // A chord that leaves strings out isn't compared string by string.
        if (_wanted.Length == 0 || _wanted.Length != _open.Length)
            return;
        var tones = ears.ReadTones();
        if (tones.Length > 0 && !_isEarlier)
            _moments.Add([.. tones]);
        _lasted = tones.Length > 0 ? _lasted + Stage.Running.Clock.Delta : 0;
        if (tones.Length > 0 && _lasted < Longest)
            return;
        if (_moments.Count > Apart && IsOfStrings())
            Heard.Raise(Judge());
        _moments.Clear();
        (_lasted, _isEarlier) = (0, false);
    }

    private bool IsOfStrings() =>
        _moments.Zip(_moments.Skip(Apart), static (before, now) =>
        {
            var loud = now.Where(static tone => tone.Level > Loud).ToArray();
            return (float)loud.Count(tone => before.Any(old => Math.Abs(old.Pitch - tone.Pitch) < Same)) / loud.Length;
        }).Average() > Steady;

    /// <summary>What most moments say.</summary>
    private HeardStrum Judge() => _moments.Where((_, i) => i % Math.Max(1, _moments.Count / Asked) == 0)
        .Select(tones => HeardStrum.Tell(tones, _open, _wanted, _others))
        .GroupBy(static heard => (heard.Fault, heard.String, heard.Chord)).MaxBy(static same => same.Count())!.Last();
}
