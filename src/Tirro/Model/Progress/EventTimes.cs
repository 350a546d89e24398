using Orvo.Core.Extensions;

namespace Tirro.Model;

/// Times of recorded events: in the profile they are UTC, to the second.
internal static class EventTimes
{
    public static JsonNode ToEventJson(this DateTime time) => time.ToUniversalTime().ToStandardizedString();

    /// The smallest date where none is stored.
    public static DateTime AsEventTime(this JsonNode json) => json.AsText is { Length: > 0 } text
        ? DateTime.SpecifyKind(text.ToStandardizedDateTime(), DateTimeKind.Utc)
        : default;
}
