/*
 * Measures the Butterworth filters by sending sine tones through them and comparing levels. A
 * single filter must lose about 3 dB at its cutoff and 12 dB for each octave beyond, and a cascade
 * of two must lose twice that.
 */
using Support.Sounds;

namespace Spare.Tests;

public sealed class FilterTests
{
    /// <summary>Returns the gain for a tone in decibels.</summary>
    private static double Gain(Filter filter, double frequency)
    {
        // Filters carry state from sample to sample, so remains of an earlier tone would distort
        // the measurement.
        filter.Reset();
        var tone = Enumerable.Range(0, Sound.Rate)
            .Select(i => (float)Math.Sin(2 * Math.PI * frequency * i / Sound.Rate)).ToArray();
        var passed = new float[tone.Length];
        filter.Process(tone, passed);
        // Only the second half of the one-second output counts, because the filter needs time to
        // settle after the tone sets in.
        return 20 * Math.Log10(Sound.Rms(passed[(Sound.Rate / 2)..]) / Sound.Rms(tone));
    }

    [Theory]
    [InlineData(true, 100, 0)]
    [InlineData(true, 1000, -3)]
    [InlineData(true, 4000, -24.2)]
    [InlineData(false, 250, -24.1)]
    [InlineData(false, 1000, -3)]
    [InlineData(false, 8000, 0)]
    public void AttenuatesByTwelveDecibelsPerOctave(bool isLow, double frequency, double gain)
    {
        // Returns a new filter on each call, since the two stages of the cascade must not share
        // state.
        ButterworthFilter Make() => isLow ? new ButterworthLowPassFilter() : new ButterworthHighPassFilter();
        var filter = Make();
        filter.Cutoff = 1000;
        Assert.Equal(gain, Gain(filter, frequency), 0.4);
        FilterCascade two = new(Make(), Make()) { Cutoff = 1000 };
        // Gains in decibels add up along a cascade, so both the expected value and the tolerance
        // double.
        Assert.Equal(2 * gain, Gain(two, frequency), 0.8);
    }

    [Theory]
    [InlineData(10, 20)]
    [InlineData(30000, 17640)]
    public void ClampsTheCutoffFrequency(float wanted, float cutoff) =>
        Assert.Equal(cutoff, new ButterworthLowPassFilter { Cutoff = wanted }.Cutoff);
}
