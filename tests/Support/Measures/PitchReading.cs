using Cairnel;

namespace Support.Measures;

/// <summary>The output of the pitch classifier after one hop of samples.</summary>
internal readonly record struct PitchReading(double Seconds, float F0, float Total, float Winner)
{
    private const int Hop = 512;

    public double Share => Total > 0 ? Winner / Total : 0;

    /// <summary>Runs a sound through a classifier, and returns a reading for each hop.</summary>
    public static List<PitchReading> Listen(float[] sound, float lowNote = 38, float highNote = 84)
    {
        var classifier = new PitchClassifier(Hop);
        classifier.Set(Parameter.LowNote, lowNote);
        classifier.Set(Parameter.HighNote, highNote);
        var moments = new List<PitchReading>();
        for (var end = Hop; end <= sound.Length; end += Hop)
        {
            classifier.Process(sound.AsSpan(end - Hop, Hop));
            moments.Add(new PitchReading((double)end / SampleInput.Rate, classifier.Get(Parameter.F0),
                classifier.Get(Parameter.TotalEnergy), classifier.Get(Parameter.WinnerEnergy)));
        }
        return moments;
    }
}
