using System.Diagnostics;
using System.Globalization;

namespace Figures;

/// <summary>Measures the time to the first frame (goal: 200 ms) and to a usable page (600 ms) in a window, for a new
/// and for a returning learner. Each line is the median of several starts.</summary>
internal static class StartFigures
{
    /// <summary>The program in its own folder. Copies beside other programs are not precompiled.</summary>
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

    /// <summary>Runs the program until its first page. Returns a line for each step, or none without a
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

    /// <summary>Marks the onboarding as completed.</summary>
    internal static void AnswerQuestions(string data)
    {
        var settings = Path.Combine(data, "data", "preferences.json");
        File.WriteAllText(
            settings, File.ReadAllText(settings).Replace("#PendingOnboarding\":1", "#PendingOnboarding\":0"));
    }
}
