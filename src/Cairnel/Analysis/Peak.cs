namespace Cairnel.Analysis;

/// <summary>A tone that stands out of a spectrum.</summary>
internal readonly record struct Peak(float Frequency, float Power);
