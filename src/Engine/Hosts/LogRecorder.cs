/*
 * Subscribes to the static LogOutput.LineWritten event from construction until Dispose, which ends
 * the recording but keeps the lines. The list is also the lock for itself and for the drained
 * count.
 */
namespace Engine;

/// <summary>Records what is logged, from any thread.</summary>
internal sealed class LogRecorder : IDisposable
{
    private readonly List<LogLine> _lines = [];
    private int _drainedCount;

    public LogRecorder() => LogOutput.LineWritten += OnLineWritten;

    public IReadOnlyList<LogLine> Lines
    {
        get
        {
            // Copies under the lock, so that callers can enumerate the result while other threads
            // log.
            lock (_lines)
                return [.. _lines];
        }
    }

    /// <summary>Returns the exceptions that were logged since the previous call.</summary>
    public IReadOnlyList<LogLine> DrainExceptions()
    {
        lock (_lines)
        {
            LogLine[] exceptions = [.. _lines[_drainedCount..].Where(static l => l.Level == LogLevel.Exception)];
            // Skips lines of other levels too, so the next call doesn't search them again.
            _drainedCount = _lines.Count;
            return exceptions;
        }
    }

    public void Dispose() => LogOutput.LineWritten -= OnLineWritten;

    private void OnLineWritten(LogLine line)
    {
        lock (_lines)
            _lines.Add(line);
    }
}
