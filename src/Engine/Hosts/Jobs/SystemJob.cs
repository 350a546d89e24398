using System.ComponentModel;
using System.Diagnostics;
using System.Text;

namespace Engine;

/// <summary>A job of the system's scheduler: the files that describe it, and the commands that add and remove it. The
/// files stay for as long as the system has the job.</summary>
internal sealed record SystemJob(
    IReadOnlyList<(string Path, string Text)> Files, IReadOnlyList<string[]> AddCommands,
    IReadOnlyList<string[]> RemoveCommands)
{
    private const int CommandTimeoutMilliseconds = 5000;

    public Encoding Encoding { get; init; } = new UTF8Encoding(false);

    /// <summary>Schedules a weekly start of the program, or removes it if there are no days. Returns false if the
    /// system refuses.</summary>
    public static bool Schedule(ProgramInfo program, IReadOnlyList<DayOfWeek> days, int hour, string arguments)
    {
        if (program.RegisteredFile is not { } file || Create(new(
            $"{program.Id}.reminders", $"{program.Name} reminders", file, arguments, hour, days)) is not { } job)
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
            Log.Warning($"[Host] The weekly start of {program.Name} can't be scheduled: {error.Message}");
            return false;
        }
    }

    /// <summary>Adds the job, unless the system has the same one already. Returns false, and leaves no files, if the
    /// system refuses.</summary>
    public bool Install()
    {
        if (Files.All(static file => File.Exists(file.Path) && File.ReadAllText(file.Path) == file.Text))
            return true;
        Uninstall();
        foreach (var (path, text) in Files)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path) ?? "");
            File.WriteAllText(path, text, Encoding);
        }

        if (AddCommands.All(Run))
            return true;
        Uninstall();
        return false;
    }

    /// <summary>Creates the job for this operating system; null if it can't start this program.</summary>
    private static SystemJob? Create(WeeklyStart start)
    {
        if (OperatingSystem.IsWindows())
            return TaskSchedulerJob.Create(start);
        // macOS runs a fresh download from a temporary folder.
        if (OperatingSystem.IsMacOS())
            return start.Program.Contains("/AppTranslocation/") ? null : LaunchAgentJob.Create(start);
        if (OperatingSystem.IsLinux())
            return TimerJob.Create(start);
        return null;
    }

    private void Uninstall()
    {
        if (!Files.Any(static file => File.Exists(file.Path)))
            return;
        foreach (var command in RemoveCommands)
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
            })!;
            // A command that writes a lot would otherwise wait for a reader.
            process.BeginOutputReadLine();
            process.BeginErrorReadLine();
            if (!process.WaitForExit(CommandTimeoutMilliseconds))
                process.Kill();
            else if (process.ExitCode == 0)
                return true;
            Log.Message($"[Host] A command has failed: {string.Join(' ', command)}");
            return false;
        }
        catch (Win32Exception)
        {
            return false;
        }
    }
}
