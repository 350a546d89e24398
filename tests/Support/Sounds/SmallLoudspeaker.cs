namespace Support.Sounds;

/// <summary>Simulates the loudspeaker of a laptop: no bass, resonances, and distortion of loud passages.</summary>
internal static class SmallLoudspeaker
{
    private const double Lowest = 300, Bent = 4;

    public static float[] Play(float[] sound)
    {
        var thin = sound;
        for (var i = 0; i < 2; i++)
        {
            var low = new OnePole(Lowest);
            thin = [.. thin.Select(sample => (float)(sample - low.Follow(sample)))];
        }

        thin = thin.With(Body.Resonance(thin, 620, 90)).With(Body.Resonance(thin, 1500, 200));
        var loudest = Bent * Sound.Rms(thin) + 1e-9;
        return [.. thin.Select(sample => (float)(loudest * Math.Tanh(sample / loudest)))];
    }
}
