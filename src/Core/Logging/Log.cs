using System.Diagnostics;
using System.Globalization;

namespace Orvo.Core;

/// <summary>Writes to the log. Calls of disabled levels are removed by the compiler, with their arguments.</summary>
public static class Log
{
    public const string Prefix = "";
    public const string Postfix = "\n";

    private const string HorizontalLine = "---------------------------------------------------------------------------";

    [Conditional("ORVO_LOG_ALL"), Conditional("ORVO_LOG_DETAIL"), Conditional("ORVO_LOG_MESSAGE")]
    public static void Message(string? message) => LogOutput.Write(LogLevel.Message, Line(message));

    [Conditional("ORVO_LOG_ALL"), Conditional("ORVO_LOG_DETAIL"), Conditional("ORVO_LOG_MESSAGE")]
    public static void Format(string format, params object?[] args) =>
        LogOutput.Write(LogLevel.Message, string.Format(CultureInfo.InvariantCulture, Line(format), args));

    /// <summary>Writes a message that only helps to find a fault.</summary>
    [Conditional("ORVO_LOG_ALL"), Conditional("ORVO_LOG_DETAIL")]
    public static void Detail(string? message) => LogOutput.Write(LogLevel.Message, Line(message));

    /// <summary>Writes a message in a frame, for the few lines that developers shouldn't miss.</summary>
    [Conditional("ORVO_LOG_ALL"), Conditional("ORVO_LOG_DETAIL"), Conditional("ORVO_LOG_MESSAGE"),
     Conditional("ORVO_LOG_ATTENTION")]
    public static void Attention(string? message) =>
        LogOutput.Write(LogLevel.Message, $"{HorizontalLine}\n|\n|\t{message}\n|\n{HorizontalLine}\n");

    [Conditional("ORVO_LOG_ALL"), Conditional("ORVO_LOG_WARNING")]
    public static void Warning(string? message) => LogOutput.Write(LogLevel.Warning, Line(message));

    [Conditional("ORVO_LOG_ALL"), Conditional("ORVO_LOG_ERROR")]
    public static void Error(string? message) => LogOutput.Write(LogLevel.Error, Line(message));

    [Conditional("ORVO_LOG_ALL"), Conditional("ORVO_LOG_ERROR")]
    public static void Error(Exception exception) => LogOutput.Write(LogLevel.Error, Line(exception.ToString()));

    /// <summary>Logs an exception as an error. If the cause is an unreachable server, it only logs a message, because
    /// the connection has reported that already.</summary>
    [Conditional("ORVO_LOG_ALL"), Conditional("ORVO_LOG_ERROR")]
    public static void Failure(Exception error, string? text = null)
    {
        if (Outage.IsCauseOf(error))
            Message(text ?? error.Message);
        else
            Error(text ?? error.ToString());
    }

    /// <summary>Writes a message in development builds only.</summary>
    [Conditional("DEVELOPMENT_BUILD"), Conditional("ENGINE_EDITOR")]
    public static void Development(string? message) => LogOutput.Write(LogLevel.Message, Line(message));

    private static string Line(string? message) => Prefix + message + Postfix;
}
