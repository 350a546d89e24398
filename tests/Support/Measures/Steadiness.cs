namespace Support.Measures;

/// <summary>How steadily a tuner would show a note for a sound.</summary>
internal sealed class Steadiness
{
    /// <summary>The fraction of the time in which any note is shown.</summary>
    public double Shown { get; }

    /// <summary>The longest time for which a note stays within 20 cents.</summary>
    public double Longest { get; }

    public double Loudest { get; }

    public Steadiness(List<Moment> moments)
    {
        var signal = false;
        float low = 0, high = 0;
        double since = 0;
        var shown = 0;
        foreach (var moment in moments)
        {
            Loudest = Math.Max(Loudest, moment.Total);
            signal = moment.F0 > 0 && moment.Share > (signal ? 0.3 : 0.5);
            if (!signal)
            {
                (low, high) = (float.MaxValue, float.MinValue);
                continue;
            }
            shown++;
            if (low == float.MaxValue || Math.Max(high, moment.F0) - Math.Min(low, moment.F0) > 0.4)
                (low, high, since) = (moment.F0, moment.F0, moment.Seconds);
            (low, high) = (Math.Min(low, moment.F0), Math.Max(high, moment.F0));
            Longest = Math.Max(Longest, moment.Seconds - since);
        }
        Shown = (double)shown / moments.Count;
    }
}
