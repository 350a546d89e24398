namespace Backend;

/// Where a device keeps its own things, and where the cloud is that it shares with others.
public sealed record CloudOptions(string CloudFile, string DeviceFolder)
{
    public TimeProvider Time { get; init; } = TimeProvider.System;

    /// Files that the cloud is seeded from and that its web services serve.
    public string? ContentFolder { get; init; }
}
