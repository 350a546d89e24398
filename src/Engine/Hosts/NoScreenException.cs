namespace Engine;

/// <summary>There is nowhere to show a window.</summary>
public sealed class NoScreenException(string? reason) : Exception($"There is no screen for a window ({reason}).");
