/*
 * Subscribes to the static LogOutput.Written event from construction until Dispose, and guards the
 * growing list and the count of lines already searched by locking the list itself.
 */
namespace Engine;

/// <summary>Keeps what is logged, from any thread.</summary>
internal sealed class HeardLog : IDisposable
{
    private readonly List<LogLine> _lines = [];
    private int _taken;

    public HeardLog() => LogOutput.Written += Hear;

    public IReadOnlyList<LogLine> Lines
    {
        get
        {
            lock (_lines)
                return [.. _lines];
        }
    }

    /// <summary>Those that nobody has taken yet.</summary>
    public IReadOnlyList<LogLine> TakeExceptions()
    {
        lock (_lines)
        {
            LogLine[] taken = [.. _lines[_taken..].Where(static l => l.Level == LogLevel.Exception)];
            // Counts lines of any level: after five lines with two exceptions it is 5, so the next
            // call starts at index 5.
            _taken = _lines.Count;
            return taken;
        }
    }

    public void Dispose() => LogOutput.Written -= Hear;

    private void Hear(LogLine line)
    {
        lock (_lines)
            _lines.Add(line);
    }
}
