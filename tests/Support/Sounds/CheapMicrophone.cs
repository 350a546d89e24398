namespace Support.Sounds;

/// <summary>Simulates the microphone of a cheap headset: it cuts off below 200 Hz and above 6 kHz, has automatic gain,
/// and clips.</summary>
internal static class CheapMicrophone
{
    private const double ClipLevel = 0.5, TargetLevel = 0.3, MaxGain = 8;

    public static float[] Record(float[] sound)
    {
        var low = new LowPassFilter(200);
        var high = new LowPassFilter(6000);
        var recorded = new float[sound.Length];
        double peak = 0, gain = MaxGain;
        for (var i = 0; i < sound.Length; i++)
        {
            var sample = high.Filter(sound[i] - low.Filter(sound[i]));
            peak = Math.Max(Math.Abs(sample), peak * (1 - 20.0 / Sound.Rate));
            var wantedGain = Math.Min(MaxGain, TargetLevel / (peak + 1e-6));
            // The gain falls at once, and recovers within half a second.
            gain += (wantedGain - gain) * (wantedGain < gain ? 50.0 : 2) / Sound.Rate;
            recorded[i] = (float)Math.Clamp(gain * sample, -ClipLevel, ClipLevel);
        }

        return recorded;
    }
}
