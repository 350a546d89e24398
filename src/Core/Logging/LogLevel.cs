namespace Orvo.Core;

public enum LogLevel
{
    Message,
    Warning,
    Error,
    Assert,
    Exception,
}
