using Cairnel;
using Modules.Audio.Chords;

namespace Support.Measures;

/// <summary>The result of a strum while a chord was expected, judged as on the pages that listen.</summary>
internal readonly record struct StrumOutcome(bool Counts, StrumResult? Strum)
{
    private const int Frame = Sounds.Sound.Rate / 60, HighestFret = 7;
    private const float Chord = 0.6f, Weakest = 0.1f;

    /// <param name="sound">The sound of one strum.</param>
    /// <param name="open">The notes of the open strings.</param>
    /// <param name="wanted">The notes of the strings in the expected chord.</param>
    public static StrumOutcome Listen(float[] sound, int[] open, int[] wanted)
    {
        var (lowest, end) = (open.Min(), open.Max() + HighestFret);
        PitchClassifier classifier = new(hopSize: 512);
        classifier.Set(Parameter.LowNote, lowest);
        classifier.Set(Parameter.HighNote, end);
        StrumAnalyser ear = new();
        ear.Expect(open, wanted, []);
        var (counts, heard) = (false, default(StrumResult?));
        for (var at = 0; at + Frame <= sound.Length; at += Frame)
        {
            classifier.Process(sound.AsSpan(at, Frame));
            counts |= IsAccepted();
            var tones = new (float, float)[(int)classifier.Get(Parameter.ToneCount)];
            for (var i = 0; i < tones.Length; i++)
                tones[i] = (classifier.Get(Parameter.TonePitch + i), classifier.Get(Parameter.ToneLevel + i));
            heard = ear.Process(tones, 1 / 60f) is { } strum ? heard ?? strum : heard;
        }

        return new(counts, heard);

        bool IsAccepted()
        {
            float[] chord = [.. wanted.Distinct().Select(note => classifier.Get(Parameter.BinEnergy + note))];
            var others = Enumerable.Range(lowest, end - lowest).Sum(note => classifier.Get(Parameter.BinEnergy + note))
                - chord.Sum();
            return others > 0 && chord.Sum() >= Chord * others && chord.Min() >= Weakest * others;
        }
    }
}
