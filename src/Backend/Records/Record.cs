namespace Backend;

/// One event as it was recorded, with what was known of the user then.
public sealed record Record(DateTimeOffset Time, string? UserId, string Name, JsonNode Parameters, JsonNode Properties);
