namespace Orvo.Core;

/// One entry of the log. The stack is empty for levels whose traces are switched off.
public readonly record struct LogLine(string Text, string Stack, LogLevel Level);
