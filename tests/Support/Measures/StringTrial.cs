using Support.Sounds;

namespace Support.Measures;

/// <summary>Measures how well the classifier recognises a plucked string.</summary>
internal sealed class StringTrial
{
    private const double Quiet = 0.5;

    /// <summary>The error of each reading in cents, while the string rings.</summary>
    public List<double> Errors { get; } = [];

    /// <summary>The seconds from the pluck to the first stable reading.</summary>
    public double First { get; private set; } = double.PositiveInfinity;

    /// <summary>The fraction of the ringing time, after the first 60 ms, in which the string is recognised.</summary>
    public double Shown { get; private set; }

    /// <summary>The smallest share of the energy that is assigned to the string in its first half second.</summary>
    public double EarlyShare { get; private set; } = 1;

    /// <param name="note">The true pitch.</param>
    /// <param name="pluck">The string alone, as it reaches the microphone.</param>
    /// <param name="background">What else is heard, from half a second before the pluck.</param>
    public StringTrial(double note, float[] pluck, float[] background)
    {
        var moments = Moment.Listen(background.With(pluck, Quiet));
        var ring = Ring(pluck, Math.Max(Sound.StruckLevel(pluck) * 0.03, Sound.Rms(background)));
        int shown = 0, all = 0;
        for (var i = 0; i < moments.Count; i++)
        {
            var (time, moment) = (moments[i].Seconds - Quiet, moments[i]);
            if (time < 0 || time > ring)
                continue;
            var heard = moment.F0 >= 0 && moment.Share > 0.3;
            if (heard)
                Errors.Add(100 * (moment.F0 - note));
            if (double.IsInfinity(First) && moments.Skip(i).Take(10).All(m => Math.Abs(m.F0 - note) < 0.5))
                First = time;
            if (time < 0.06)
                continue;
            all++;
            shown += heard ? 1 : 0;
            if (heard && time < 0.5)
                EarlyShare = Math.Min(EarlyShare, moment.Share);
        }
        Shown = (double)shown / Math.Max(1, all);
    }

    /// <summary>Returns the seconds for which a string stays above a level.</summary>
    private static double Ring(float[] pluck, double level)
    {
        const int step = Sound.Rate / 20;
        var end = step;
        while (end + step <= pluck.Length && Sound.Rms(pluck.AsSpan(end, step)) > level)
            end += step;
        return (double)end / Sound.Rate;
    }
}
