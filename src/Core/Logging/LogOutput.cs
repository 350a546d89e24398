using System.Diagnostics;

namespace Orvo.Core;

/// Where every line of the log goes, from any thread.
public static class LogOutput
{
    private static readonly bool[] Stacks = [true, true, true, true, true];

    /// Hears each line at once, on the thread that wrote it. For consoles and files.
    public static event Action<LogLine>? Written;

    /// Hears each line on the main thread.
    public static event Action<LogLine>? Listeners;

    public static void SetStackTraces(LogLevel level, bool on) => Stacks[(int)level] = on;

    public static void Write(LogLevel level, string? text) =>
        Emit(new LogLine(text ?? "", Stacks[(int)level] ? new StackTrace(1, false).ToString() : "", level));

    /// An exception that nobody above could handle; `where` names the object or operation it left.
    public static void WriteException(Exception exception, string? where = null)
    {
        var text = $"{exception.GetType().Name}: {exception.Message}";
        if (where is not null)
            text = $"{where}: {text}";
        Emit(new LogLine(text + "\n", exception.ToString(), LogLevel.Exception));
    }

    private static void Emit(LogLine line)
    {
        Written?.Invoke(line);
        if (Listeners is null)
            return;
        if (MainThread.IsCurrent)
            Listeners.Invoke(line);
        else
            MainThread.Post(() => Listeners?.Invoke(line));
    }
}
