namespace Support.Measures;

/// <summary>Measures how steadily a tuner would show a note while a sound is heard.</summary>
internal sealed class NoteSteadiness
{
    /// <summary>The share of the time in which any note was shown.</summary>
    public double ShownShare { get; }

    /// <summary>The longest time in which the pitch stayed within 40 cents.</summary>
    public double LongestNoteSeconds { get; }

    public double MaxEnergy { get; }

    public NoteSteadiness(List<PitchReading> moments)
    {
        var hasNote = false;
        float low = 0, high = 0;
        double noteBegan = 0;
        var shown = 0;
        foreach (var moment in moments)
        {
            MaxEnergy = Math.Max(MaxEnergy, moment.Total);
            hasNote = moment.F0 > 0 && moment.Share > (hasNote ? 0.3 : 0.5);
            if (!hasNote)
            {
                (low, high) = (float.MaxValue, float.MinValue);
                continue;
            }
            shown++;
            if (low == float.MaxValue || Math.Max(high, moment.F0) - Math.Min(low, moment.F0) > 0.4)
                (low, high, noteBegan) = (moment.F0, moment.F0, moment.Seconds);
            (low, high) = (Math.Min(low, moment.F0), Math.Max(high, moment.F0));
            LongestNoteSeconds = Math.Max(LongestNoteSeconds, moment.Seconds - noteBegan);
        }
        ShownShare = (double)shown / moments.Count;
    }
}
