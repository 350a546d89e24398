namespace Engine;

/// <summary>How long sound is on its way to the ear. Wireless headphones take a quarter of a second, which PulseAudio,
/// and whoever speaks like it, tells only those that play.</summary>
internal static class PulseDelay
{
    /// <summary>In seconds. What takes less is as quick as a device that is plugged in, and nobody plays along with
    /// what takes longer, as on its way to a loudspeaker in the next room.</summary>
    private const double MinSeconds = 0.1;
    private const double MaxSeconds = 0.4;

    private const int BlockSamples = 512;

    /// <summary>It takes a moment until the server knows.</summary>
    private const int BlockCount = 60;
    private const int SkippedBlocks = 30;

    /// <summary>In seconds, and 0 if it is no longer than usual. Plays silence meanwhile.</summary>
    /// <param name="store">So many samples wait in the server.</param>
    public static double Measure(string program, int store)
    {
        using var stream = PulseStream.Open(program, PulseStream.Direction.Output, "Delay", store);
        ReadOnlySpan<float> silence = stackalloc float[BlockSamples];
        var sum = 0.0;
        for (var i = 0; i < BlockCount; i++)
        {
            if (stream is null || !stream.Write(silence))
                return 0;
            if (i >= SkippedBlocks)
                sum += stream.Delay;
        }

        return sum / (BlockCount - SkippedBlocks) is > MinSeconds and < MaxSeconds and var delay ? delay : 0;
    }
}
