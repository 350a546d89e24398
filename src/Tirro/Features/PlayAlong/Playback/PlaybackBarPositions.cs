namespace Tirro.PlayAlong;

/// Where rows come from, where they wait, where they are played and where they go, from the container's pivot upwards.
internal readonly record struct PlaybackBarPositions(
    float SpawnLocation, float NextLocation, float CurrentLocation, float DespawnLocation);

/// The places on one kind of screen.
internal sealed record PlaybackBarPositionsConfig(LayoutType LayoutType, PlaybackBarPositions Positions);
