/*
 * Builds multiple-choice cards that name the first chord of a key and ask for the chord of another
 * degree. Both public methods are lazy iterators that hand wrong answers to Question, which adds
 * the right one and cuts the list to size. All shuffles draw from the one Random passed in, so the
 * cards depend on the order of enumeration, and enumerating again gives other choices.
 */
using Orvo.Core.Utility;
using Tirro.EarTraining;
using static ContentBuilder.Course.CourseCards;
using Random = System.Random;

namespace ContentBuilder.Course;

using Card = Flashcard<EarTrainingChallenge>;

/// <summary>Topics about which chord has a certain degree in a key.</summary>
internal sealed class RecallTopics(Arranger band, Random random)
{
    private const int Options = 4;

    /// <summary>
    /// Combinations counts orders separately. With candidates a to e, it starts abc, abd, abe, acb,
    /// so the fourth set has the same chords as the first.
    /// </summary>
    private const int Candidates = 5;

    /// <summary>The keys whose chords are wrong answers. There are no questions about A flat and A.</summary>
    private static readonly int[] OtherKeys = [.. Keys, 8, 9];

    /// <summary>Creates questions whose wrong answers are random chords.</summary>
    public IEnumerable<Card> RecallChordsRandom(
        int altsPerKey, IReadOnlyList<string> suffixes, IReadOnlyList<int> keys, IReadOnlyList<int> degrees)
    {
        // Notes without an accidental arise twice, once for each spelling. Shuffle drops the
        // duplicates, which leaves 17 of 24 names for a suffix.
        var all = Shuffle(
            from chroma in Enumerable.Range(0, 12)
            from useSharps in new[] { false, true }
            from suffix in suffixes
            select Scale.Note(chroma, useSharps) + suffix);
        foreach (var degree in degrees)
        {
            foreach (var key in keys)
            {
                var (scale, prompt) = (new Scale(key), Prompt(key, degree));
                var right = scale.ChordName(degree);
                // The first chord is left out too, since the question already names it.
                var wrong = Shuffle(all.Except([right, scale.ChordName(1)])).Take(Candidates);
                foreach (var others in Sequences.Combinations(Options - 1, wrong, allowMultipleOccurrences: false)
                    .Take(altsPerKey))
                {
                    yield return Question(scale, degree, others, prompt);
                }
            }
        }
    }

    /// <summary>Creates questions whose wrong answers have the same degree in other keys, or another degree in the same
    /// key.</summary>
    public IEnumerable<Card> RecallChordsSimilar(params IReadOnlyList<int> degrees)
    {
        foreach (var degree in degrees)
        {
            foreach (var key in Keys)
            {
                var (scale, prompt) = (new Scale(key), Prompt(key, degree));
                for (var i = 0; i < 2; i++)
                {
                    yield return Question(
                        scale, degree, Shuffle(OtherKeys.Select(other => new Scale(other).ChordName(degree))), prompt);
                }

                // If the degree is itself one of these, Question drops the duplicate: 5 gives V,
                // ii, IV, vi. For 3, the cut to four drops vi.
                yield return Question(scale, degree, new[] { 2, 4, 5, 6 }.Select(scale.ChordName), prompt);
            }
        }
    }

    /// <summary>
    /// The right answer goes first, so that it survives both Distinct and the cut to four options.
    /// Only then is the order shuffled.
    /// </summary>
    private Card Question(Scale scale, int degree, IEnumerable<string> others, List<SamplerSequence> prompt) => Quiz(
        $"The {Scale.Degree(degree)} Chord",
        $"When <b>{Scale.Degree(1)}</b> is <b>{scale.ChordName(1)}</b>, which chord is the "
        + $"<b>{Scale.Degree(degree)}</b>?",
        Shuffle(others.Prepend(scale.ChordName(degree)).Distinct().Take(Options)), scale.ChordName(degree), prompt);

    private List<SamplerSequence> Prompt(int key, int degree) =>
        band.ComposeBackingTrack(key, [1, degree], withPercussion: true);

    private string[] Shuffle(IEnumerable<string> names)
    {
        var shuffled = names.Distinct().ToArray();
        shuffled.Shuffle(random);
        return shuffled;
    }
}
