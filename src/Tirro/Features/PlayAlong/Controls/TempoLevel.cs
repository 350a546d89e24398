namespace Tirro.PlayAlong;

/// A tempo in which a song was recorded: in beats a minute, and in per cent of the song's own.
internal readonly record struct TempoLevel(int Tempo, int Percents);
