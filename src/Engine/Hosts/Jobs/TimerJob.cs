namespace Engine;

/// <summary>Creates a systemd timer of the user, for Linux.</summary>
internal static class TimerJob
{
    public static SystemJob Create(WeeklyStart start)
    {
        const Environment.SpecialFolderOption doNotVerify = Environment.SpecialFolderOption.DoNotVerify;
        var folder = Path.Combine(
            Environment.GetFolderPath(Environment.SpecialFolder.ApplicationData, doNotVerify), "systemd", "user");
        var timer = start.Name + ".timer";
        var days = string.Join(',', start.Days.Select(static day => $"{day}"[..3]));
        return new(
            [
                // systemd refuses a program with a quote or a backslash in its path, so a shell starts it. The colon
                // keeps "$" as it is.
                (Path.Combine(folder, start.Name + ".service"), $"""
                    [Unit]
                    Description={start.Title}

                    [Service]
                    Type=oneshot
                    ExecStart=:/bin/sh -c 'exec "$0" "$@"' {Quote(start.Program)} {start.Arguments}

                    """),
                (Path.Combine(folder, timer), $"""
                    [Unit]
                    Description={start.Title}

                    [Timer]
                    OnCalendar={days} *-*-* {start.Hour:00}:00:00

                    [Install]
                    WantedBy=timers.target

                    """),
            ],
            // Without "restart", a running timer would keep its old time.
            [SystemctlCommand("daemon-reload"), SystemctlCommand("enable", timer), SystemctlCommand("restart", timer)],
            [SystemctlCommand("disable", "--now", timer)]);
    }

    private static string[] SystemctlCommand(params string[] arguments) =>
        ["systemctl", "--user", "--quiet", .. arguments];

    private static string Quote(string path) =>
        $"\"{path.Replace(@"\", @"\\").Replace("\"", "\\\"").Replace("%", "%%")}\"";
}
