namespace Support.Sounds;

/// <summary>The clicks of songs and metronomes, and a search for them in recorded sound.</summary>
internal static class Clicks
{
    private const int Length = Mixer.Rate / 50;

    public static float[] Get(string name)
    {
        var file = Path.Combine(Folders.Packaged, "sounds", "clicks", name + ".wav");
        var clip = SoundClip.Decode(File.ReadAllBytes(file));
        var samples = new float[Length];
        clip.Read(samples, 0);
        return samples;
    }

    /// <summary>Returns the frame near a position at which the click correlates best with the recording.</summary>
    public static int Find(float[] sound, IReadOnlyList<float> heard, int around, int reach)
    {
        var first = Math.Max(0, around - reach);
        var near = new float[2 * reach + sound.Length - 1];
        for (var i = 0; i < near.Length; i++)
            near[i] = heard[2 * (first + i)] + heard[2 * (first + i) + 1];
        return first + Enumerable.Range(0, 2 * reach).MaxBy(at =>
        {
            double alike = 0, power = 1e-9;
            for (var i = 0; i < sound.Length; i++)
            {
                var sample = near[at + i];
                alike += sample * sound[i];
                power += sample * sample;
            }

            return alike / Math.Sqrt(power);
        });
    }
}
