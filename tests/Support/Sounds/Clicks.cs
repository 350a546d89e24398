namespace Support.Sounds;

/// The clicks of songs and metronomes, and where they are in what was heard.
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

    /// The frame at which the sound fits best, of those that are near enough.
    public static int Find(float[] sound, IReadOnlyList<float> heard, int around, int reach) =>
        Enumerable.Range(around - reach, 2 * reach).MaxBy(at =>
        {
            double alike = 0, power = 1e-9;
            for (var i = 0; i < sound.Length; i++)
            {
                var sample = heard[2 * (at + i)] + heard[2 * (at + i) + 1];
                alike += sample * sound[i];
                power += sample * sample;
            }

            return alike / Math.Sqrt(power);
        });
}
