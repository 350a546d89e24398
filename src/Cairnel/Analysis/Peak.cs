namespace Cairnel.Analysis;

/// A tone that stands out of a spectrum.
internal readonly record struct Peak(float Frequency, float Power);
