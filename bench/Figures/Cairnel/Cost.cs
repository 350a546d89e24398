/*
 * Measures the time and allocations of a `PitchClassifier` over the second half of a 20 s string
 * sound; the first half only warms it up.
 */
using Cairnel;
using System.Diagnostics;
using Support.Sounds;

namespace Figures;

/// What one classifier takes of a processor core while a string sounds.
internal static class Cost
{
    public static void Print()
    {
        var sound = LoopString.Play(new Pluck { Note = 60, Seconds = 20, Ring = 20 }).Struck(0.1);
        var classifier = new PitchClassifier(512);
        classifier.Hear(sound.AsSpan(0, 10 * Sound.Rate));
        // Counts this thread only, so `Hear` has to do its work here to be included.
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        var start = Stopwatch.GetTimestamp();
        classifier.Hear(sound.AsSpan(10 * Sound.Rate));
        var seconds = Stopwatch.GetElapsedTime(start).TotalSeconds;
        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
        // Both figures are per second of sound: 0.2 s for the 10 s measured would be 2 % of a
        // core.
        Console.WriteLine($"\nOne classifier takes {seconds / 10:P2} of a core and {allocated / 10} bytes a second");
    }
}
