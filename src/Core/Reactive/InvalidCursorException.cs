namespace Orvo.Core.Cursor;

/// A cursor by predicate found nothing.
public sealed class InvalidCursorException : Exception;
