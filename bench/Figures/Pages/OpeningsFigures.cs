using System.Runtime;
using System.Runtime.InteropServices;
using Tirro.Model;

namespace Figures;

/// What the main thread computes while each page opens for the first time since the start: altogether, and in the
/// slowest frame. That one should stay under 16 ms. Other programs hardly change it, but the least of several runs counts.
/// Openings [page …]
internal static partial class OpeningsFigures
{
    private const int ThreadTime = 3;
    private const int Length = 90;

    private static readonly string[] Pages =
    [
        "home/", "play/", "karaoke/101/player/", "tune/", "learn/", "learn/module_1_1.json", "practice/", "practice/chord/",
        "eartraining/", "profile/", "settings/", "menu/",
    ];

    public static void Print(string[] args)
    {
        using HeadlessHost host = new();
        using var cloud = PagesFigures.Open(host);
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(static data => data with { TuneTutorialShown = true });
        foreach (var page in args.Length > 0 ? args : Pages)
        {
            var (sum, slowest, compiled) = (0.0, 0.0, JitInfo.GetCompiledMethodCount(currentThread: true));
            for (var i = 0; i < Length; i++)
            {
                var start = Used();
                if (i == 0)
                    _ = RouterSingleton.PushUrl(page);
                host.Step();
                var time = Used() - start;
                (sum, slowest) = (sum + time, Math.Max(slowest, time));
                // For what other threads bring along.
                Thread.Sleep(4);
            }

            compiled = JitInfo.GetCompiledMethodCount(currentThread: true) - compiled;
            Console.WriteLine(
                $"{page,-26}{sum,7:0.0} ms,{slowest,6:0.0} ms in the slowest frame,{compiled,4} methods compiled");
        }
    }

    /// Milliseconds of a processor that this thread has had.
    private static double Used()
    {
        if (clock_gettime(ThreadTime, out var time) != 0)
            throw new PlatformNotSupportedException();
        return time.Seconds * 1000.0 + time.Nanoseconds / 1e6;
    }

    [LibraryImport("libc")]
    private static partial int clock_gettime(int clock, out Time time);

    private struct Time
    {
        public long Seconds;
        public long Nanoseconds;
    }
}
