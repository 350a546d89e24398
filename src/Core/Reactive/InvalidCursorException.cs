namespace Orvo.Core.Cursor;

/// <summary>A cursor by predicate found nothing.</summary>
public sealed class InvalidCursorException : Exception;
