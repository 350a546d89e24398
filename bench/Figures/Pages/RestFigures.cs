using System.Diagnostics;
using System.Globalization;

namespace Figures;

/// <summary>What each page costs a core while nothing moves, plays or listens, in a window on the present screen. 0.5 %
/// is the limit. Rest [seconds for each [pages]]</summary>
internal static class RestFigures
{
    /// <summary>Until the page is made, and the sound device rests as well.</summary>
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
            var (main, all) = TimesOf(process.Id);
            var watch = Stopwatch.StartNew();
            await Task.Delay(TimeSpan.FromSeconds(seconds));
            var (mainNow, allNow) = TimesOf(process.Id);
            var share = 100 / watch.Elapsed.TotalSeconds;
            Console.WriteLine(
                $"{page,-28}{(mainNow - main) * share,8:0.00}{(allNow - all - (mainNow - main)) * share,8:0.00}");
        }
    }

    /// <summary>Seconds that the main thread and all threads together have had of a processor.</summary>
    private static (double Main, double All) TimesOf(int process)
    {
        var threads = Directory.GetDirectories($"/proc/{process}/task").Select(static thread => (
            Id: int.Parse(Path.GetFileName(thread)),
            Seconds: long.Parse(
                File.ReadAllText(Path.Combine(thread, "schedstat")).Split(' ')[0], CultureInfo.InvariantCulture) / 1e9))
            .ToList();
        return (threads.Find(thread => thread.Id == process).Seconds, threads.Sum(static thread => thread.Seconds));
    }
}
