namespace Engine;

/// <summary>Thrown if there is no screen for a window.</summary>
public sealed class NoScreenException(string? reason) : Exception($"There is no screen for a window ({reason}).");
