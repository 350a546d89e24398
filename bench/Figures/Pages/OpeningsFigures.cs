using System.Runtime;
using Tirro;
using Tirro.Model;

namespace Figures;

/// What the main thread computes while each page opens for the first time since the start: altogether, and in the
/// slowest frame. That one should stay under 16 ms. Other programs hardly change it, but the least of several runs counts.
/// The first run after a build of this project is what a new learner sees, the next what one sees who comes back.
/// Openings [page …]
internal static class OpeningsFigures
{
    private const int Length = 90;

    public static void Print(string[] args)
    {
        var folders = Folders.Below(Path.Combine(Path.GetTempPath(), "figures"));
        Directory.Delete(folders.Data, recursive: true);
        Directory.CreateDirectory(folders.Data);
        using HeadlessHost host = new(program: new("Figures", "example.figures") { Folders = folders });
        using var cloud = PagesFigures.Open(host);
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(static data => data with { TuneTutorialShown = true });
        foreach (var page in args.Length > 0 ? args : Rehearsal.Pages)
        {
            var (sum, slowest, compiled) = (0.0, 0.0, JitInfo.GetCompiledMethodCount(currentThread: true));
            for (var i = 0; i < Length; i++)
            {
                var start = ThreadTime.Milliseconds;
                if (i == 0)
                    _ = RouterSingleton.PushUrl(page);
                host.Step();
                var time = ThreadTime.Milliseconds - start;
                (sum, slowest) = (sum + time, Math.Max(slowest, time));
                // For what other threads bring along.
                Thread.Sleep(4);
            }

            compiled = JitInfo.GetCompiledMethodCount(currentThread: true) - compiled;
            Console.WriteLine(
                $"{page,-26}{sum,7:0.0} ms,{slowest,6:0.0} ms in the slowest frame,{compiled,4} methods compiled");
        }
    }
}
