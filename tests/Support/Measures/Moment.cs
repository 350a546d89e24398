/*
 * Feeds a sound to one classifier in consecutive hops of 512 samples and records its values after
 * each, with the time at which that hop ends.
 */
using Cairnel;

namespace Support.Measures;

/// <summary>The values of the classifier after one hop.</summary>
internal readonly record struct Moment(double Seconds, float F0, float Total, float Winner)
{
    private const int Hop = 512;

    /// <summary>
    /// Without energy the share is 0, not the NaN of 0 / 0.
    /// </summary>
    public double Share => Total > 0 ? Winner / Total : 0;

    /// <summary>Passes a sound to a classifier, and returns its values.</summary>
    public static List<Moment> Listen(float[] sound, float lowNote = 38, float highNote = 84)
    {
        var classifier = new PitchClassifier(Hop);
        classifier.Set(Parameter.LowNote, lowNote);
        classifier.Set(Parameter.HighNote, highNote);
        var moments = new List<Moment>();
        // A tail shorter than a hop is left out: 1300 samples give two moments, 511 give none.
        for (var end = Hop; end <= sound.Length; end += Hop)
        {
            classifier.Process(sound.AsSpan(end - Hop, Hop));
            moments.Add(new Moment((double)end / SampleInput.Rate, classifier.Get(Parameter.F0),
                classifier.Get(Parameter.TotalEnergy), classifier.Get(Parameter.WinnerEnergy)));
        }
        return moments;
    }
}
