namespace Support.Sounds;

/// <summary>Simulates the echoes of a furnished room, which last for about half a second.</summary>
internal static class RoomReverb
{
    private static readonly int[] Combs = [1557, 1617, 1491, 1422, 1277, 1356];
    private static readonly int[] Diffusers = [225, 556, 441];

    /// <param name="samples">The sound without echoes.</param>
    /// <param name="share">The level of the echoes, relative to the sound.</param>
    public static float[] Apply(float[] samples, double share = 0.35)
    {
        var echoes = new float[samples.Length];
        foreach (var delay in Combs)
            echoes.Add(Comb(samples, delay, Math.Pow(10, -3 * delay / (0.45 * Sound.Rate))));
        foreach (var delay in Diffusers)
            echoes = Diffuse(echoes, delay);
        return samples.MixedWith(echoes.WithGain(share / Math.Sqrt(Combs.Length)), after: 0.004);
    }

    private static float[] Comb(float[] samples, int delay, double feedback)
    {
        var echoes = new float[samples.Length];
        double damped = 0;
        for (var i = delay; i < samples.Length; i++)
        {
            damped += 0.7 * (echoes[i - delay] - damped);
            echoes[i] = (float)(samples[i - delay] + feedback * damped);
        }
        return echoes;
    }

    private static float[] Diffuse(float[] samples, int delay)
    {
        var spread = new float[samples.Length];
        for (var i = 0; i < samples.Length; i++)
        {
            var earlier = i >= delay ? samples[i - delay] + 0.5f * spread[i - delay] : 0;
            spread[i] = earlier - 0.5f * samples[i];
        }
        return spread;
    }
}
