using Orvo.Music.Instrument;

namespace Modules.Audio.Chords;

/// <summary>Judges each strum that the evaluator hears, and raises an event with what was wrong with it.</summary>
public sealed class StrumJudge(ChordAcceptanceEvaluator evaluator) : Behaviour
{
    private readonly StrumAnalyser _analyser = new();

    public SceneEvent<StrumResult> StrumJudged { get; } = new();

    /// <summary>Sets the chord that is judged from the next strum on.</summary>
    /// <param name="otherChords">Other chords that may be played instead.</param>
    public void Expect(IFretboardFingering instrument, string chord, IEnumerable<string> otherChords) =>
        _analyser.Expect(
            [.. Enumerable.Range(0, instrument.StringCount).Select(s => instrument.PitchForFretOnString(s, 0))],
            [.. instrument.PitchesOf(chord)],
            [
                .. otherChords.Distinct().Where(other => other != chord)
                    .Select(other => (other, instrument.PitchesOf(other).ToArray())),
            ]);

    public void Stop() => _analyser.Stop();

    /// <summary>Whether the sounding strings are out of tune, whatever the chord.</summary>
    public bool IsOutOfTune() => _analyser.IsOutOfTune(evaluator.ReadTones());

    protected override void UpdateStep()
    {
        if (_analyser.Process(evaluator.ReadTones(), Stage.Running.Clock.Delta) is { } strum)
            StrumJudged.Raise(strum);
    }
}
