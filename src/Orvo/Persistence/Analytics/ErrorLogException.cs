namespace Orvo.Remoting.Analytics;

/// A line of the log as an exception, for reports that want one: its trace is the line's own.
public sealed class ErrorLogException(string message, string stackTrace) : Exception(message)
{
    public override string StackTrace => stackTrace;
}
