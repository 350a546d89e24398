namespace Support.Sounds;

/// <summary>Simulates the microphone of a cheap headset: a frequency range from 200 Hz to 6 kHz, automatic gain and
/// clipping.</summary>
internal static class CheapMicrophone
{
    private const double Loudest = 0.5, Wanted = 0.3, MostGain = 8;

    public static float[] Hear(float[] sound)
    {
        var low = new OnePole(200);
        var high = new OnePole(6000);
        var heard = new float[sound.Length];
        double loud = 0, gain = MostGain;
        for (var i = 0; i < sound.Length; i++)
        {
            var sample = high.Follow(sound[i] - low.Follow(sound[i]));
            loud = Math.Max(Math.Abs(sample), loud * (1 - 20.0 / Sound.Rate));
            var next = Math.Min(MostGain, Wanted / (loud + 1e-6));
            // Down at once, and up again in half a second.
            gain += (next - gain) * (next < gain ? 50.0 : 2) / Sound.Rate;
            heard[i] = (float)Math.Clamp(gain * sample, -Loudest, Loudest);
        }

        return heard;
    }
}
