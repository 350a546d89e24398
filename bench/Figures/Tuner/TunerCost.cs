/*
 * Plays the same thirty seconds of plucks twice through one listener and prints processor time and
 * allocated bytes of the second pass, for each second of sound.
 */
using Support.Sounds;

namespace Figures;

/// <summary>Measures the processor use of the whole tuner: microphone, analysis and needle.</summary>
internal static class TunerCost
{
    private const int Seconds = 30;

    public static void Print()
    {
        using Listener listener = new(69, 64, 60, 67);
        var song = WaveguideString.Play([.. Enumerable.Range(0, Seconds).Select(static i => 60 + i % 9)]);
        listener.Mean(null);
        // This pass isn't measured; it takes the costs that arise only once.
        listener.Hear(song);
        var (time, bytes) = (Environment.CpuUsage.TotalTime, GC.GetTotalAllocatedBytes());
        listener.Hear(song);
        time = Environment.CpuUsage.TotalTime - time;
        bytes = GC.GetTotalAllocatedBytes() - bytes;
        Console.WriteLine(
            $"\nListening takes {time.TotalSeconds / Seconds:P1} of a core and {bytes / Seconds} bytes a second");
    }
}
