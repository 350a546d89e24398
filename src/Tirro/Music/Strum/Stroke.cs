namespace Orvo.Music.Strum;

/// <param name="Dynamics">The gain of its sound.</param>
public sealed record Stroke(StrokeType Type, float Dynamics);
