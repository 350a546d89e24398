using Orvo.Core.Extensions;

namespace Tirro.Model;

/// <summary>Times of recorded events: in the profile they are UTC, to the second.</summary>
internal static class EventTimes
{
    public static JsonNode ToEventJson(this DateTime time) => time.ToUniversalTime().ToStandardizedString();

    /// <summary>The smallest date where none is stored.</summary>
    public static DateTime AsEventTime(this JsonNode json) => json.AsText is { Length: > 0 } text
        ? DateTime.SpecifyKind(text.ToStandardizedDateTime(), DateTimeKind.Utc)
        : default;
}
