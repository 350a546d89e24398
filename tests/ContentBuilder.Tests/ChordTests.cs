/*
 * Compares the chord shapes of all tunings with a table of intervals, and checks that the chord
 * judge accepts each sampled strum as its own chord but not as a distant one.
 */
using ContentBuilder.Chords;
using ContentBuilder.Sounds;
using Support.Measures;

namespace ContentBuilder.Tests;

public sealed class ChordTests
{
    /// <summary>The notes of chord types in semitones above the root. The fifth may be missing if four strings aren't
    /// enough.</summary>
    private static readonly Dictionary<string, int[]> Tones = new()
    {
        [""] = [0, 4, 7], ["m"] = [0, 3, 7], ["7"] = [0, 4, 7, 10], ["m7"] = [0, 3, 7, 10], ["maj7"] = [0, 4, 7, 11],
        ["6"] = [0, 4, 7, 9], ["sus4"] = [0, 5, 7], ["dim7"] = [0, 3, 6, 9], ["aug"] = [0, 4, 8],
        ["m6"] = [0, 3, 7, 9], ["dim"] = [0, 3, 6], ["m7b5"] = [0, 3, 6, 10], ["aug7"] = [0, 4, 8, 10],
        ["sus2"] = [0, 2, 7], ["7sus4"] = [0, 5, 7, 10], ["add9"] = [0, 2, 4, 7], ["7b5"] = [0, 4, 6, 10],
    };

    [Fact]
    public void EveryShapeContainsItsChordAndCanBeFingered()
    {
        // Collects the failures, so that one run lists all wrong shapes.
        List<string> wrong = [];
        foreach (var tuning in Tuning.All)
        {
            foreach (var chord in ChordShapes.Types.SelectMany(static type =>
                ChordName.Roots.Select(root => new ChordName(root, type))))
            {
                // Reduces the notes to intervals above the root, ignoring octaves, doublings and
                // string order. With a root pitch of 9, note 60 gives (60 - 9 + 12) % 12 = 3.
                var intervals = tuning.Notes(chord).Select(note => (note - chord.Pitch + 12) % 12).Distinct().Order();
                var shape = tuning.Shape(chord);
                // A string has finger 0 exactly when its fret is 0, and a higher fret needs a
                // higher finger. Frets 1 and 2 with fingers 2 and 1 fail, while equal frets may
                // share a finger.
                var fingersFit = Enumerable.Range(0, 4).All(i => shape.Fret(i) == 0 == (shape.Finger(i) == 0)
                    && Enumerable.Range(0, 4)
                        .All(j => shape.Fret(i) <= shape.Fret(j) || shape.Finger(i) > shape.Finger(j)));
                // The intervals must match exactly, and a type without an entry in Tones throws.
                if (!intervals.SequenceEqual(Tones[chord.Type]) || !fingersFit)
                    wrong.Add($"{chord} ({tuning.Name}): {shape}");
            }
        }

        Assert.Empty(wrong);
    }

    public static TheoryData<string> Strummed => [.. Strums.Chords];

    [Theory, MemberData(nameof(Strummed))]
    public void RecognisesEverySampledChord(string name)
    {
        var sound = Rendered.Sound($"strums/{name}-down");
        var judge = new ChordJudge(sound, 60, 76);
        var chord = ChordName.Parse(name);
        Assert.InRange(judge.FindAcceptance(Tuning.Standard.Notes(chord)), 0, 0.4);
        // Six semitones is the greatest distance between two roots: for pitch 9 it is pitch 3, as
        // (3 - 9 + 12) % 12 = 6. Infinity means that the judge rejects the chord.
        var farthest = ChordName.Roots.First(root => (new ChordName(root, "").Pitch - chord.Pitch + 12) % 12 == 6);
        Assert.Equal(double.PositiveInfinity, judge.FindAcceptance(Tuning.Standard.Notes(new(farthest, chord.Type))));
    }
}
