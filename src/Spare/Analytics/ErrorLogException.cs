namespace Orvo.Remoting.Analytics;

/// <summary>Wraps a line of the log in an exception with the line's stack trace, for crash reports.</summary>
public sealed class ErrorLogException(string message, string stackTrace) : Exception(message)
{
    public override string StackTrace => stackTrace;
}
