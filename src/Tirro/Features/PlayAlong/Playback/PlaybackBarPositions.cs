namespace Tirro.PlayAlong;

/// <summary>The y of a song's row when it appears, waits, is played and disappears, upwards from the container's
/// pivot.</summary>
internal readonly record struct PlaybackBarPositions(
    float SpawnLocation, float NextLocation, float CurrentLocation, float DespawnLocation);

/// <summary>The positions of rows on one kind of screen.</summary>
internal sealed record PlaybackBarPositionsConfig(LayoutType LayoutType, PlaybackBarPositions Positions);
