using System.ComponentModel;
using System.Diagnostics;

namespace Engine;

/// <summary>Shows desktop notifications, through a program that each system brings along. The texts reach it as
/// arguments or environment variables, never as a part of a command.</summary>
internal static class DesktopNotification
{
    private const string TitleVariable = "NOTICE_TITLE";
    private const string TextVariable = "NOTICE_WORDS";

    /// <summary>The program that shows notifications on Linux. Some desktops lack it.</summary>
    private const string LinuxProgram = "notify-send";

    private const int TimeoutMilliseconds = 20000;

    private const string WindowsScript =
        "Add-Type -AssemblyName System.Windows.Forms, System.Drawing;" +
        "$n = New-Object System.Windows.Forms.NotifyIcon; $n.Icon = [System.Drawing.SystemIcons]::Information;" +
        $"$n.Visible = $true; $n.ShowBalloonTip(10000, $env:{TitleVariable}, $env:{TextVariable}, 'None');" +
        "Start-Sleep -Seconds 12; $n.Dispose()";

    /// <summary>Whether the program that shows notifications is installed.</summary>
    public static bool IsPossible => !OperatingSystem.IsLinux() || Array.Exists(
        (Environment.GetEnvironmentVariable("PATH") ?? "").Split(Path.PathSeparator),
        static folder => File.Exists(Path.Combine(folder, LinuxProgram)));

    /// <param name="program">The name of this program.</param>
    /// <param name="waits">Whether to return only when the system's program for notifications has ended.</param>
    public static void Show(string program, string title, string text, bool waits = false)
    {
        var (file, arguments) = CommandFor(program, title, text);
        ProcessStartInfo start = new(file, arguments)
        {
            CreateNoWindow = true, Environment = { [TitleVariable] = title, [TextVariable] = text },
        };
        try
        {
            using var process = Process.Start(start);
            if (waits)
                process?.WaitForExit(TimeoutMilliseconds);
        }
        catch (Win32Exception error)
        {
            Log.Warning($"[Host] This desktop shows no notifications: {error.Message}");
        }
    }

    private static (string File, string[] Arguments) CommandFor(string program, string title, string text) =>
        OperatingSystem.IsWindows() ? ("powershell", ["-NoProfile", "-NonInteractive", "-Command", WindowsScript])
        : OperatingSystem.IsMacOS() ? ("osascript",
        [
            "-e", "on run argv", "-e", "display notification (item 2 of argv) with title (item 1 of argv)",
            "-e", "end run", title, text,
        ])
        : (LinuxProgram, ["--app-name", program, "--icon", WindowIcon.File, "--", title, text]);
}
