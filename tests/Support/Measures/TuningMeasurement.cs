using Support.Sounds;

namespace Support.Measures;

/// <summary>Plucks one string, and measures how well the classifier detects it.</summary>
internal sealed class TuningMeasurement
{
    private const double SecondsBefore = 0.5;

    /// <summary>The error of each reading in cents, while the string rang.</summary>
    public List<double> Errors { get; } = [];

    /// <summary>Seconds from the pluck to the first of ten right readings in a row.</summary>
    public double FirstReadingSeconds { get; private set; } = double.PositiveInfinity;

    /// <summary>The share of the string's ringing time, from 60 ms after the pluck, in which a note was
    /// shown.</summary>
    public double ShownShare { get; private set; }

    /// <summary>The lowest share of the energy that went to the winning note in the first half second.</summary>
    public double MinEarlyEnergyShare { get; private set; } = 1;

    /// <param name="note">The true pitch.</param>
    /// <param name="pluck">The string alone, as it reaches the microphone.</param>
    /// <param name="background">What else is heard, from half a second before the pluck.</param>
    public TuningMeasurement(double note, float[] pluck, float[] background)
    {
        var moments = PitchReading.Listen(background.MixedWith(pluck, SecondsBefore));
        var ring = GetRingSeconds(pluck, Math.Max(Sound.StrumLevel(pluck) * 0.03, Sound.Rms(background)));
        int shown = 0, all = 0;
        for (var i = 0; i < moments.Count; i++)
        {
            var (time, moment) = (moments[i].Seconds - SecondsBefore, moments[i]);
            if (time < 0 || time > ring)
                continue;
            var heard = moment.F0 >= 0 && moment.Share > 0.3;
            if (heard)
                Errors.Add(100 * (moment.F0 - note));
            if (double.IsInfinity(FirstReadingSeconds) && moments.Skip(i).Take(10).All(m => Math.Abs(m.F0 - note) < 0.5))
                FirstReadingSeconds = time;
            if (time < 0.06)
                continue;
            all++;
            shown += heard ? 1 : 0;
            if (heard && time < 0.5)
                MinEarlyEnergyShare = Math.Min(MinEarlyEnergyShare, moment.Share);
        }
        ShownShare = (double)shown / Math.Max(1, all);
    }

    /// <summary>Returns the seconds for which a string stays above a level.</summary>
    private static double GetRingSeconds(float[] pluck, double level)
    {
        const int step = Sound.Rate / 20;
        var end = step;
        while (end + step <= pluck.Length && Sound.Rms(pluck.AsSpan(end, step)) > level)
            end += step;
        return (double)end / Sound.Rate;
    }
}
