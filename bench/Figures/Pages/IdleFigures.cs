using System.Diagnostics;
using System.Globalization;

namespace Figures;

/// <summary>Measures the processor use of idle pages in a window. Goal: at most 0.5 % of a core. Arguments: [seconds
/// per page [pages]]</summary>
internal static class IdleFigures
{
    /// <summary>The time until the page is loaded and the sound device is closed.</summary>
    private static readonly TimeSpan Pause = TimeSpan.FromSeconds(25);

    private static readonly string[] Pages =
    [
        "home/", "learn/", "learn/module_1_1.json", "play/", "practice/", "chordlibrary/", "eartraining/", "streak/",
        "profile/", "settings/", "account/", "menu/", "shop/", "challenge/", "karaoke/101/player/",
    ];

    public static async Task Print(string[] args)
    {
        var seconds = args is [var given, ..] ? int.Parse(given) : 20;
        var folder = Directory.CreateTempSubdirectory("rest-").FullName;
        if (StartFigures.Run(folder).Count == 0)
        {
            Console.WriteLine("There is no screen here for its window.");
            return;
        }

        StartFigures.AnswerQuestions(folder);
        using var process = Start();
        // One that begins at the same moment might take its place.
        await Task.Delay(Pause);
        Console.WriteLine($"{"% of a core",-28}{"main",8}{"others",8}");
        foreach (var page in args is [_, .. { Length: > 0 } some] ? some : Pages)
        {
            using var second = Start(page);
            await second.WaitForExitAsync();
            await Measure(page);
        }

        process.Kill();
        await process.WaitForExitAsync();
        Directory.Delete(folder, recursive: true);

        Process Start(params string[] link) => Process.Start(StartFigures.Program, ["--data", folder, .. link]);

        async Task Measure(string page)
        {
            await Task.Delay(Pause);
            var before = GetThreadSeconds(process.Id);
            var watch = Stopwatch.StartNew();
            await Task.Delay(TimeSpan.FromSeconds(seconds));
            var shares = GetThreadSeconds(process.Id).ToDictionary(
                static thread => thread.Key,
                thread => 100 * (thread.Value - before.GetValueOrDefault(thread.Key)) / watch.Elapsed.TotalSeconds);
            shares.Remove(process.Id, out var main);
            Console.WriteLine($"{page,-28}{main,8:0.00}{shares.Values.Sum(),8:0.00}");
        }
    }

    /// <summary>Reads the processor seconds of each thread. The main thread has the id of the process.</summary>
    private static Dictionary<int, double> GetThreadSeconds(int process) =>
        Directory.GetDirectories($"/proc/{process}/task").ToDictionary(
            static thread => int.Parse(Path.GetFileName(thread)), static thread => long.Parse(
                File.ReadAllText(Path.Combine(thread, "schedstat")).Split(' ')[0], CultureInfo.InvariantCulture) / 1e9);
}
