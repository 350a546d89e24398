namespace Support.Sounds;

/// <summary>Simulates the loudspeaker of a laptop: no bass, two resonances, and distortion where it is loud.</summary>
internal static class SmallLoudspeaker
{
    private const double MinFrequency = 300, ClipRatio = 4;

    public static float[] Play(float[] sound)
    {
        var thin = sound;
        for (var i = 0; i < 2; i++)
        {
            var low = new LowPassFilter(MinFrequency);
            thin = [.. thin.Select(sample => (float)(sample - low.Filter(sample)))];
        }

        thin = thin.MixedWith(InstrumentBody.BandPass(thin, 620, 90)).MixedWith(
            InstrumentBody.BandPass(thin, 1500, 200));
        var loudest = ClipRatio * Sound.Rms(thin) + 1e-9;
        return [.. thin.Select(sample => (float)(loudest * Math.Tanh(sample / loudest)))];
    }
}
