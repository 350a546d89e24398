namespace Orvo.Core.Cursor;

/// <summary>Thrown if a cursor by predicate finds no element.</summary>
public sealed class InvalidCursorException : Exception;
