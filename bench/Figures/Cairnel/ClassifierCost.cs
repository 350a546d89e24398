/*
 * Measures what a `PitchClassifier` costs while a string sounds, first with a silent echo
 * reference and then with one at a constant level. Each run processes 20 s of sound in hops: the
 * first half warms up, and only the second is measured. Time and allocations are therefore divided
 * by 10 to give values per second of sound.
 */
using System.Diagnostics;
using Cairnel;
using Support.Sounds;

namespace Figures;

/// <summary>Measures the processor time and allocations of a pitch classifier, with and without echo
/// cancellation.</summary>
internal static class ClassifierCost
{
    private const int Hop = 512;

    public static void Print()
    {
        Console.WriteLine();
        Print("One classifier takes", 0);
        Print("Beside our own music", 0.1f);
    }

    private static void Print(string what, float level)
    {
        var sound = WaveguideString.Play(new Pluck { Note = 60, Seconds = 20, Ring = 20 }).WithStruckLevel(0.1);
        EchoReference own = new();
        var played = new float[2 * Hop];
        Array.Fill(played, level);
        PitchClassifier classifier = new(Hop, own);
        // Must stay outside the measurement, so that first-time compilation and allocations don't
        // count.
        Hear(0, 10);
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        var start = Stopwatch.GetTimestamp();
        Hear(10, 20);
        var seconds = Stopwatch.GetElapsedTime(start).TotalSeconds;
        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
        Console.WriteLine($"{what} {seconds / 10:P2} of a core and {allocated / 10} bytes a second");

        void Hear(int from, int to)
        {
            // A rest shorter than one hop is left out. The reference is written before the
            // classifier hears the same hop, so that it is there when `Process` runs.
            for (var at = from * Sound.Rate; at + Hop <= to * Sound.Rate; at += Hop)
            {
                own.Write(played);
                classifier.Process(sound.AsSpan(at, Hop));
            }
        }
    }
}
