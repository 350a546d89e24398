/*
 * Signals that neither a child nor a fallback router takes a segment.
 */
namespace Orvo.UI;

public sealed class RouteNotFoundException(string message) : Exception(message);
