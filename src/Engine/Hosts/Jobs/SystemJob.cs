using System.ComponentModel;
using System.Diagnostics;
using System.Text;

namespace Engine;

/// <summary>A job as one system wants to have it: files that describe it, and the commands that begin and end it. The
/// files stay for as long as the system has the job.</summary>
internal sealed record SystemJob(
    IReadOnlyList<(string Path, string Text)> Files, IReadOnlyList<string[]> Begin, IReadOnlyList<string[]> End)
{
    private const int CommandTimeoutMilliseconds = 5000;

    public Encoding Encoding { get; init; } = new UTF8Encoding(false);

    /// <summary>Without any days the job goes. False where the system doesn't take it.</summary>
    public static bool Schedule(ProgramFacts program, IReadOnlyList<DayOfWeek> days, int hour, string words)
    {
        if (program.File is not { } file || For(new(
            $"{program.Id}.reminders", $"{program.Name} reminders", file, words, hour, days)) is not { } job)
        {
            return days.Count == 0;
        }

        try
        {
            if (days.Count > 0)
                return job.Install();
            job.Uninstall();
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Host] The system can't be asked to start {program.Name}: {error.Message}");
            return false;
        }
    }

    /// <summary>None where the system takes no jobs of this program.</summary>
    private static SystemJob? For(WeeklyStart start)
    {
        if (OperatingSystem.IsWindows())
            return TaskSchedulerJob.For(start);
        // It runs a fresh download from a folder that is gone afterwards.
        if (OperatingSystem.IsMacOS())
            return start.Program.Contains("/AppTranslocation/") ? null : LaunchAgentJob.For(start);
        if (OperatingSystem.IsLinux())
            return TimerJob.For(start);
        return null;
    }

    /// <summary>False if the system refuses it. Nothing is left behind then.</summary>
    private bool Install()
    {
        if (Files.All(static file => File.Exists(file.Path) && File.ReadAllText(file.Path) == file.Text))
            return true;
        Uninstall();
        foreach (var (path, text) in Files)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path) ?? "");
            File.WriteAllText(path, text, Encoding);
        }

        if (Begin.All(Run))
            return true;
        Uninstall();
        return false;
    }

    private void Uninstall()
    {
        if (!Files.Any(static file => File.Exists(file.Path)))
            return;
        foreach (var command in End)
            Run(command);
        foreach (var (path, _) in Files)
            FileRetry.Delete(path);
    }

    private static bool Run(string[] command)
    {
        try
        {
            using var process = Process.Start(new ProcessStartInfo(command[0], command[1..])
            {
                CreateNoWindow = true, RedirectStandardOutput = true, RedirectStandardError = true,
            });
            if (process?.WaitForExit(CommandTimeoutMilliseconds) == true && process.ExitCode == 0)
                return true;
            Log.Message($"[Host] Refused: {string.Join(' ', command)}");
            return false;
        }
        catch (Win32Exception)
        {
            return false;
        }
    }
}
