namespace Engine;

/// <summary>Measures how long sound takes until it is heard. Wireless headphones take a quarter of a second, and
/// PulseAudio tells that only to streams that play.</summary>
internal static class PulseDelay
{
    /// <summary>Shorter delays count as 0, as with all devices that have a cable.</summary>
    private const double MinSeconds = 0.1;

    /// <summary>Longer delays count as 0, too. They occur with loudspeakers in other rooms, to which nobody plays
    /// along.</summary>
    private const double MaxSeconds = 0.4;

    private const int BlockSamples = 512;

    private const int BlockCount = 60;
    /// <summary>The number of blocks before the measurement begins. The server needs a moment to know the
    /// delay.</summary>
    private const int SkippedBlocks = 30;

    /// <summary>Returns the delay in seconds, or 0 if it is as short as that of a cable. Takes almost a second, in
    /// which it plays silence.</summary>
    /// <param name="bufferSamples">Number of samples that the server buffers.</param>
    public static double Measure(string program, int bufferSamples)
    {
        using var stream = PulseStream.Open(program, PulseStream.Direction.Output, "Delay", bufferSamples);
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
