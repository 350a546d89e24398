using System.Diagnostics;

namespace Orvo.Core;

/// <summary>One entry of the log.</summary>
/// <param name="Trace">Where it was written, as a text or what becomes one.</param>
public readonly record struct LogLine(string Text, object Trace, LogLevel Level)
{
    /// <summary>Empty for levels whose traces are switched off. Made when somebody reads it, for that takes
    /// longest.</summary>
    public string Stack => $"{Trace}";
}

/// <summary>Where every line of the log goes, from any thread.</summary>
public static class LogOutput
{
    private static readonly bool[] Stacks = [true, true, true, true, true];

    /// <summary>Hears each line at once, on the thread that wrote it. For consoles and files.</summary>
    public static event Action<LogLine>? Written;

    /// <summary>Hears each line on the main thread.</summary>
    public static event Action<LogLine>? Listeners;

    public static void SetStackTraces(LogLevel level, bool on) => Stacks[(int)level] = on;

    public static void Write(LogLevel level, string? text) =>
        Emit(new LogLine(text ?? "", Stacks[(int)level] ? new StackTrace(1, false) : "", level));

    /// <summary>An exception that nobody above could handle; `where` names the object or operation it left.</summary>
    public static void WriteException(Exception exception, string? where = null)
    {
        var text = $"{exception.GetType().Name}: {exception.Message}";
        if (where is not null)
            text = $"{where}: {text}";
        Emit(new LogLine(text + "\n", exception.ToString(), LogLevel.Exception));
    }

    private static void Emit(LogLine line)
    {
        Notify(Written, line);
        if (Listeners is null)
            return;
        if (MainThread.IsCurrent)
            Notify(Listeners, line);
        else
            MainThread.Post(() => Notify(Listeners, line));
    }

    /// <summary>A listener that fails must not fail whoever writes to the log, least of all while an exception is
    /// written.</summary>
    private static void Notify(Action<LogLine>? listeners, LogLine line)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                listener(line);
            }
            catch (Exception error)
            {
                ReportFailure(error);
            }
        }
    }

    private static void ReportFailure(Exception error)
    {
        try
        {
            Console.Error.WriteLine($"A listener of the log failed: {error}");
        }
        catch (IOException)
        {
            // The terminal is gone, and nobody can be told.
            Console.SetError(TextWriter.Null);
        }
    }
}
