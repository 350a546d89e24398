namespace Orvo.Core.Cursor;

/// <summary>Thrown if a cursor for the first element that matches a predicate finds none.</summary>
public sealed class InvalidCursorException : Exception;
