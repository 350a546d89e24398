using System.Diagnostics;
using System.Globalization;
using Tirro;
using Tirro.Model;
using Tirro.Shell;

namespace Figures;

/// <summary>Measures the slowest frame while a page opens for the first time: after a pause, right after the start, and
/// through a link that starts the program. Goal: 16 ms. Prints the median of several starts. Arguments: [page
/// …]</summary>
internal static class FirstOpeningFigures
{
    private const int Starts = 7;
    private const int FramesPerPage = 60;

    /// <summary>The minimum reaction time of a learner.</summary>
    private const int ReactionFrames = 18;

    private const string AfterPause = "calmly", AtOnce = "at-once", ByLink = "by-link";

    public static void Print(string[] args)
    {
        if (args is [AfterPause or AtOnce or ByLink, var folder, ..])
        {
            Open(args[0], folder, args[2..]);
            return;
        }

        var pages = args.Length > 0 ? args : [.. Rehearsal.Pages];
        var data = Directory.CreateTempSubdirectory("openings-").FullName;
        // The first start makes the learner, and the notes of what there is to compile.
        _ = Run(AfterPause, data, pages);
        var calmly = Enumerable.Range(0, Starts).Select(_ => Run(AfterPause, data, pages)).ToArray();
        Console.WriteLine($"{"Slowest frame in ms",-26}{"calmly",8}{"at once",9}{"by link",9}");
        for (var i = 0; i < pages.Length; i++)
        {
            Console.WriteLine(
                $"{pages[i],-26}{Median(calmly.Select(run => run[i])),8:0.0}"
                + $"{OfSeveral(AtOnce, pages[i]),9:0.0}{OfSeveral(ByLink, pages[i]),9:0.0}");
        }

        Directory.Delete(data, recursive: true);

        double OfSeveral(string way, string page) =>
            Median([.. Enumerable.Range(0, Starts).Select(_ => Run(way, data, page)[0])]);
    }

    private static double Median(IEnumerable<double> values) => values.Order().ElementAt(Starts / 2);

    /// <summary>Uses a new process for each start, since pages open faster the second time.</summary>
    private static double[] Run(string way, string folder, params string[] pages)
    {
        using var process = Process.Start(
            new ProcessStartInfo(Environment.ProcessPath!, ["openings", way, folder, .. pages])
            {
                RedirectStandardOutput = true,
            })!;
        var lines = process.StandardOutput.ReadToEnd();
        process.WaitForExit();
        return [.. lines.Split('\n', StringSplitOptions.RemoveEmptyEntries)
            .Select(static line => double.Parse(line, CultureInfo.InvariantCulture))];
    }

    private static void Open(string way, string folder, string[] pages)
    {
        GarbageCollection.Postpone();
        using HeadlessHost host = new(program: new("Figures", "example.figures")
        {
            Folders = Folders.CreateBelow(folder), LaunchLink = way == ByLink ? pages[0] : "",
        });
        // As the program does.
        JitWarmup.CompileStart(host.Folders.Cache);
        using var cloud = Rehearsal.OpenCloudWithoutOnboarding(host);
        Startup.Begin(host.Stage, cloud);
        host.Stage.MicrophoneConsent.IsGiven = true;
        var slowest = 0.0;
        while (TirroLogic.Instance is not { AppReadyPromise.IsResolved: true })
            slowest = Step(host);
        for (var i = way switch { AfterPause => 2 * FramesPerPage, AtOnce => ReactionFrames, _ => 0 }; i > 0; i--)
            Step(host);
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(static data => data with { TuneTutorialShown = true });
        foreach (var page in pages)
        {
            if (way != ByLink)
                slowest = Step(host, () => _ = RouterSingleton.PushUrl(page));
            for (var i = 0; i < FramesPerPage; i++)
                slowest = Math.Max(slowest, Step(host));
            Console.WriteLine(slowest.ToString(CultureInfo.InvariantCulture));
        }
    }

    /// <summary>Steps in real time, so that other threads progress as in the application.</summary>
    private static double Step(HeadlessHost host, Action? act = null)
    {
        var (begin, start) = (Stopwatch.GetTimestamp(), ThreadTime.Milliseconds);
        act?.Invoke();
        host.Step();
        var time = ThreadTime.Milliseconds - start;
        var rest = HeadlessHost.FrameTime - Stopwatch.GetElapsedTime(begin);
        if (rest > TimeSpan.Zero)
            Thread.Sleep(rest);
        return time;
    }
}
