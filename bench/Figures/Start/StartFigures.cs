using System.Diagnostics;
using System.Globalization;

namespace Figures;

/// <summary>From the start of the process to the first picture (goal: 200 ms) and to a page that can be used (600 ms),
/// in a window on the current screen: for a new learner and for one who comes back. Each line is the median of
/// several.</summary>
internal static class StartFigures
{
    /// <summary>The program itself: copies of it beside other programs are not compiled ahead.</summary>
    internal static readonly string Program =
        Path.Combine(AppContext.BaseDirectory, "../../../../../src/Tirro/bin/Release/net10.0/Tirro");

    public static void Print(string[] args)
    {
        const int starts = 7;
        foreach (var isNew in new[] { true, false })
        {
            Dictionary<string, List<double>> figures = [];
            var folder = Directory.CreateTempSubdirectory("start-");
            for (var i = isNew ? 1 : 0; i <= starts; i++)
            {
                var lines = Run(isNew ? Path.Combine(folder.FullName, $"{i}") : folder.FullName);
                if (lines.Count == 0)
                {
                    Console.WriteLine("There is no screen here for its window.");
                    folder.Delete(recursive: true);
                    return;
                }

                // The first start of a learner who comes back makes the learner.
                if (i == 0)
                {
                    AnswerQuestions(folder.FullName);
                    continue;
                }

                foreach (var parts in lines.Select(static line => line.Split(": ")))
                {
                    (figures.TryGetValue(parts[0], out var list) ? list : figures[parts[0]] = [])
                        .Add(double.Parse(parts[1].Split(' ')[0], CultureInfo.InvariantCulture));
                }
            }

            folder.Delete(recursive: true);
            Console.WriteLine(isNew ? "A new learner" : "A learner who comes back");
            foreach (var (step, values) in figures)
            {
                Console.WriteLine(
                    $"  {step,-12} {values.Order().ElementAt(values.Count / 2),6:0} {Unit(step)}");
            }
        }

        static string Unit(string step) => step switch
        {
            "memory" or "allocated" => "MB",
            "compiled" => "methods",
            _ => "ms",
        };

    }

    /// <summary>Starts the program until its first page. Each line tells when a step was done; none if there is no
    /// screen.</summary>
    internal static List<string> Run(string data)
    {
        ProcessStartInfo start = new(Program, ["--data", data, "--times"]) { RedirectStandardOutput = true };
        // A desktop has a message bus. Where there is none, each start looks for it with a process of its own.
        start.Environment.TryAdd("DBUS_SESSION_BUS_ADDRESS", "unix:path=/dev/null");
        using var process = Process.Start(start)!;
        List<string> lines = [];
        while (process.StandardOutput.ReadLine() is { } line)
        {
            if (line.Contains(": "))
                lines.Add(line);
        }

        process.WaitForExit();
        return lines;
    }

    /// <summary>The learner has been welcomed, and meets the first page from now on.</summary>
    internal static void AnswerQuestions(string data)
    {
        var settings = Path.Combine(data, "data", "preferences.json");
        File.WriteAllText(
            settings, File.ReadAllText(settings).Replace("#PendingOnboarding\":1", "#PendingOnboarding\":0"));
    }
}
