namespace Tirro.PlayAlong;

/// <summary>Where rows come from, where they wait, where they are played and where they go, from the container's pivot
/// upwards.</summary>
internal readonly record struct PlaybackBarPositions(
    float SpawnLocation, float NextLocation, float CurrentLocation, float DespawnLocation);

/// <summary>The places on one kind of screen.</summary>
internal sealed record PlaybackBarPositionsConfig(LayoutType LayoutType, PlaybackBarPositions Positions);
