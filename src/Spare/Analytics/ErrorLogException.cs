namespace Orvo.Remoting.Analytics;

/// <summary>A line of the log as an exception, for reports that want one: its trace is the line's own.</summary>
public sealed class ErrorLogException(string message, string stackTrace) : Exception(message)
{
    public override string StackTrace => stackTrace;
}
