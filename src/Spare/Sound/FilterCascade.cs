/*
 * Chains filters so that each processes the output of the one before, while settings and resets go
 * to all of them.
 */
namespace Spare;

/// <summary>Applies several filters one after another, with the same settings.</summary>
public sealed class FilterCascade(params IReadOnlyList<Filter> filters) : Filter
{
    public override float Cutoff
    {
        get => base.Cutoff;
        set
        {
            // Keeps the value as given, though a filter may clamp its own: at 44100 Hz, a
            // Butterworth filter turns 19000 into 17640, but this getter returns 19000.
            base.Cutoff = value;
            foreach (var filter in filters)
                filter.Cutoff = value;
        }
    }

    public override float SampleRate
    {
        get => base.SampleRate;
        set
        {
            base.SampleRate = value;
            foreach (var filter in filters)
                filter.SampleRate = value;
        }
    }

    public override void Reset()
    {
        foreach (var filter in filters)
            filter.Reset();
    }

    public override float Process(float sample)
    {
        // Without filters, the sample comes back unchanged.
        foreach (var filter in filters)
            sample = filter.Process(sample);
        return sample;
    }

    /// <summary>Does nothing, since each filter has its own coefficients.</summary>
    protected override void UpdateCoeffs() { }
}
