namespace Backend;

/// Something that the cloud tells its devices.
public sealed record CloudMessage(string? Topic, string? Text, IReadOnlyDictionary<string, string> Data);
