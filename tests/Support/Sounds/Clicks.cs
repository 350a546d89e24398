namespace Support.Sounds;

/// <summary>Loads the clicks of songs and metronomes, and finds them in recorded sound.</summary>
internal static class Clicks
{
    private const int Length = Mixer.Rate / 50;

    public static float[] Load(string name)
    {
        var file = Path.Combine(Folders.Packaged, "sounds", "clicks", name + ".wav");
        var clip = SoundClip.Decode(File.ReadAllBytes(file));
        var samples = new float[Length];
        clip.Read(samples, 0);
        return samples;
    }

    /// <summary>Returns the frame near the expected one at which the sound correlates best with what was
    /// recorded.</summary>
    public static int Find(float[] sound, IReadOnlyList<float> recording, int expectedFrame, int maxDistance)
    {
        var first = Math.Max(0, expectedFrame - maxDistance);
        var window = new float[2 * maxDistance + sound.Length - 1];
        for (var i = 0; i < window.Length; i++)
            window[i] = recording[2 * (first + i)] + recording[2 * (first + i) + 1];
        return first + Enumerable.Range(0, 2 * maxDistance).MaxBy(at =>
        {
            double correlation = 0, power = 1e-9;
            for (var i = 0; i < sound.Length; i++)
            {
                var sample = window[at + i];
                correlation += sample * sound[i];
                power += sample * sample;
            }

            return correlation / Math.Sqrt(power);
        });
    }
}
