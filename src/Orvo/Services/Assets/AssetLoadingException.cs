/*
 * Carries a failed load's message and, if given, its underlying error.
 */
namespace Orvo.AssetManagement;

public sealed class AssetLoadingException(string? message = null, Exception? cause = null) : Exception(message, cause);
