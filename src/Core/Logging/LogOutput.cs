using System.Diagnostics;

namespace Orvo.Core;

/// <param name="TraceSource">The stack trace, as a text or an object that is converted to one.</param>
public readonly record struct LogLine(string Text, object TraceSource, LogLevel Level)
{
    /// <summary>The stack trace as a text; empty if traces are off for this level. Converted only when it is read,
    /// because that is slow.</summary>
    public string StackTrace => $"{TraceSource}";
}

/// <summary>Receives every line of the log, from any thread.</summary>
public static class LogOutput
{
    /// <summary>Whether lines of each level have a stack trace.</summary>
    private static readonly bool[] HasStackTrace = [true, true, true, true, true];

    /// <summary>Raised at once for each line, on the thread that writes it. For consoles and files.</summary>
    public static event Action<LogLine>? LineWritten;

    /// <summary>Raised for each line, but always on the main thread.</summary>
    public static event Action<LogLine>? LineWrittenOnMainThread;

    public static void SetStackTraces(LogLevel level, bool on) => HasStackTrace[(int)level] = on;

    public static void Write(LogLevel level, string? text) =>
        Emit(new LogLine(text ?? "", HasStackTrace[(int)level] ? new StackTrace(1, false) : "", level));

    /// <summary>Logs an unhandled exception, with the object or operation in which it occurred.</summary>
    public static void WriteException(Exception exception, string? origin = null)
    {
        var text = $"{exception.GetType().Name}: {exception.Message}";
        if (origin is not null)
            text = $"{origin}: {text}";
        Emit(new LogLine(text + "\n", exception.ToString(), LogLevel.Exception));
    }

    private static void Emit(LogLine line)
    {
        Notify(LineWritten, line);
        if (LineWrittenOnMainThread is null)
            return;
        if (MainThread.IsCurrent)
            Notify(LineWrittenOnMainThread, line);
        else
            MainThread.Post(() => Notify(LineWrittenOnMainThread, line));
    }

    /// <summary>Calls the listeners. Their exceptions mustn't reach the code that writes to the log.</summary>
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
            // The terminal is gone, so there is no place to report it.
            Console.SetError(TextWriter.Null);
        }
    }
}
